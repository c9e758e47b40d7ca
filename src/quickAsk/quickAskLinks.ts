import { parseUrl } from '@/sync/server/endpointPolicy';
import { draftIdOf, isShareHandoffScheme } from '@/sync/share/shareLinks';

const SESSION_ID = /^[\w-]{1,128}$/;

/** The route of a link from the quick-ask shortcut: to the conversation that has the answer, or to its question. */
export function quickAskRouteFromDeepLink(link: string): string | null {
  const url = parseUrl(link);
  if (!url || !isShareHandoffScheme(url.protocol) || url.host !== 'quick-ask') return null;
  if (url.pathname === '/open') {
    const session = url.searchParams.get('session') ?? '';
    return SESSION_ID.test(session) ? `/?session=${session}` : '/';
  }
  const id = draftIdOf(url);
  return id ? `/quick-ask?id=${id.toLowerCase()}` : '/quick-ask';
}
