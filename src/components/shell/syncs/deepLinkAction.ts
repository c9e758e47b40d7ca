/** Decides what the desktop app does with links from the system. */

import { appLinkToRoutePath } from '@/components/navigation/appLinks';
import type { ConversationHints } from '@/components/navigation/conversationNavigation';
import { type PluginActionLink, parsePluginActionLink } from '@/components/navigation/pluginActionLink';
import { linkScheme } from '@/utils/externalLinks';
import { decodePathPart } from '@/utils/routePath';

export type DeepLinkAction =
  | { kind: 'plugin-action'; link: PluginActionLink }
  | { kind: 'route'; route: string }
  | { kind: 'conversation'; sessionId: string; hints: ConversationHints };

const SESSION_ROUTE = /^\/session\/([^/?#]+)(?:\?([^#]*))?(?:#|$)/;
/** Screens whose addresses have the same form as those of conversations. */
const SESSION_SCREENS: ReadonlySet<string> = new Set(['search', 'recent']);

/** The payload is one link or several, of which only the first with a target counts. */
export function firstDeepLinkAction(payload: unknown): DeepLinkAction | null {
  const links = [payload].flat().filter((link) => typeof link === 'string');
  return links.map(actionOf).find((action) => action !== null) ?? null;
}

function actionOf(link: string): DeepLinkAction | null {
  const pluginAction = parsePluginActionLink(link);
  if (pluginAction) return { kind: 'plugin-action', link: pluginAction };
  // Each edition has its own scheme, and the system sends no links with others.
  const route = appLinkToRoutePath(link, [linkScheme(link) ?? '']);
  if (!route) return null;

  const [, id, query] = SESSION_ROUTE.exec(route) ?? [];
  if (!id || SESSION_SCREENS.has(id)) return { kind: 'route', route };
  const params = new URLSearchParams(query);
  const param = (name: string) => params.get(name) || undefined;
  return {
    kind: 'conversation',
    sessionId: decodePathPart(id),
    hints: {
      machineId: param('machineId') ?? param('machine'),
      wobbaId: param('wobbaId'),
      threadId: param('threadId'),
    },
  };
}
