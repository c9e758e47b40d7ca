/** Opens a link that an agent wrote, wherever it is shown. */
import { router } from 'expo-router';
import { interactionRouteFromDeepLink, interactionRouteFromLink } from '@/attention/interactionLinks';
import { appLinkToRoutePath } from '@/components/navigation/appLinks';
import { openPluginActionLink } from '@/components/navigation/openPluginActionLink';
import { parsePluginActionLink } from '@/components/navigation/pluginActionLink';
import { navigateSingular } from '@/components/navigation/runConversationNav';
import { Modal } from '@/modal';
import { openWithOs } from '@/platform/openWithOs';
import { openCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { trimTrailingSlashes } from '@/sync/server/endpointPolicy';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { isNativeOsHandledLink, isWebLink, linkScheme, routeLink } from '@/utils/externalLinks';
import { revealHidden } from '@/utils/revealHidden';
import { frontendLog, isTauri } from '@/utils/tauri';

/** Never throws, and asks before another app gets an address that it may act on. */
export function openMarkdownLink(url: string, sessionId?: string): void {
  const route = configuredInteractionRoute(url);
  const action = route ? null : parsePluginActionLink(url);
  if (route) router.push(route);
  else if (action) {
    openPluginActionLink(action, false).catch((error) => warn(`plugin action failed: ${errorText(error)}`));
  } else openByKind(url, sessionId);
}

/** The app's own route to a request of an agent, for a link that leads to one. */
export function configuredInteractionRoute(url: string): string | null {
  const route = interactionRouteFromDeepLink(url);
  if (route) return route;
  try {
    return interactionRouteFromLink(url, `${trimTrailingSlashes(requireServerUrl())}/app`);
  } catch {
    // Without a server there is no page of its app.
    return null;
  }
}

function openByKind(url: string, sessionId: string | undefined): void {
  const scheme = linkScheme(url);
  const onDesktop = isTauri();
  switch (routeLink(url, onDesktop)) {
    case 'in-app-pane':
      openCefBrowserPane(url, sessionId).catch((error) => warn(`browser pane failed: ${errorText(error)}`));
      break;
    case 'in-app-route': {
      const route = appLinkToRoutePath(url);
      if (route) navigateSingular(router, route);
      break;
    }
    case 'os':
      void openWithOtherApp(url, onDesktop);
      break;
    case 'blocked':
      warn(`refused to open link with scheme ${scheme ?? '(none)'}`);
  }
}

async function openWithOtherApp(url: string, onDesktop: boolean): Promise<void> {
  const scheme = linkScheme(url);
  // Any app may have registered such a scheme, and do what the address says, while the link's words say something else.
  const isUnknown = scheme !== null && !isWebLink(url) && !isNativeOsHandledLink(url);
  const options = { confirmText: t('i18nWobba.open') };
  if (isUnknown && !(await Modal.confirm(t('inlineUi.openAddress'), revealHidden(url), options))) return;
  try {
    await openWithOs(url);
  } catch (error) {
    warn(`OS handler failed for ${scheme}: ${errorText(error)}`);
    if (onDesktop) return;
    Modal.alert(t('i18nSession.linkUnavailable'), t('i18nSession.noLinkApp', { scheme: scheme ?? '' }));
  }
}

function warn(message: string): void {
  frontendLog(`[markdown-link] ${message}`, 'warn');
}
