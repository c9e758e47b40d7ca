/** Maps a link that the phone's system opens with the app to a route. */
import { interactionRouteFromDeepLink } from '@/attention/interactionLinks';
import { isClosedToLinks } from '@/components/navigation/appLinks';
import { quickAskRouteFromDeepLink } from '@/quickAsk/quickAskLinks';
import { parseUrl, trimTrailingSlashes } from '@/sync/server/endpointPolicy';
import { shareRouteFromDeepLink } from '@/sync/share/shareLinks';
import { APP_LINK_SCHEMES, linkScheme } from '@/utils/externalLinks';

/** Matches the original text, since `URL` changes the scheme to lower case. */
const WECHAT_APP_SCHEME = /^wx[\da-f]{16}:/;

/** If this returns an empty string, the router opens nothing, and the sign-in screen stays. */
export function redirectSystemPath({ path: link }: { path: string }): string {
  if (isAuthHandshakeLink(link)) return '';
  if (linkScheme(link) && isClosedToLinks(`/${link.replace(/^[^:]+:\/*/, '')}`)) return '';
  return (
    shareRouteFromDeepLink(link) ?? quickAskRouteFromDeepLink(link) ?? redirectInteractionSystemPath(link)
  );
}

/** Whether the link returns from a sign-in in the browser or in WeChat. */
function isAuthHandshakeLink(link: string): boolean {
  const url = parseUrl(link);
  if (!url) return false;
  if (isAppLinkTo('auth', url)) return trimTrailingSlashes(url.pathname) === '/callback';
  return (
    WECHAT_APP_SCHEME.test(link) || (url.protocol === 'https:' && url.pathname.startsWith('/app/wechat/'))
  );
}

/** A malformed link opens the page without a request. */
function redirectInteractionSystemPath(link: string): string {
  const url = parseUrl(link);
  return url && isAppLinkTo('interact', url) ? (interactionRouteFromDeepLink(link) ?? '/interact') : link;
}

function isAppLinkTo(host: string, url: URL): boolean {
  return APP_LINK_SCHEMES.has(linkScheme(url.href) ?? '') && url.host === host;
}
