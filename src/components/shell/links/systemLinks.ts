/** Maps a link that the phone's system opens with the app to a route. */
import { interactionRouteFromDeepLink } from '@/attention/interactionLinks';
import { isClosedToLinks } from '@/components/navigation/appLinks';
import { quickAskRouteFromDeepLink } from '@/quickAsk/quickAskLinks';
import { parseUrl, trimTrailingSlashes } from '@/sync/server/endpointPolicy';
import { shareRouteFromDeepLink } from '@/sync/share/shareLinks';
import { APP_LINK_SCHEMES, linkScheme } from '@/utils/externalLinks';

/** Matches the original text, since `URL` changes the scheme to lower case. */
const WECHAT_APP_SCHEME = /^wx[\da-f]{16}:/;

/** Behind this host the router takes the link to open from a parameter. It serves development builds, whose host opens it itself. */
const DEVELOPMENT_CLIENT = 'expo-development-client';

/** If this returns an empty string, the router opens nothing, and the sign-in screen stays. */
export function redirectSystemPath({ path: link }: { path: string }): string {
  if (isAuthHandshakeLink(link)) return '';
  const url = parseUrl(link);
  if (url?.hostname.toLowerCase() === DEVELOPMENT_CLIENT) return '';
  const route = url && routeOf(url);
  if (route && isClosedToLinks(route)) return '';
  const plainLink = route ? `norvo:/${route}` : link;
  return (
    shareRouteFromDeepLink(plainLink) ??
    quickAskRouteFromDeepLink(plainLink) ??
    redirectInteractionSystemPath(link)
  );
}

/** What the router opens: it skips a user's name, an empty host, and the host of a web address. */
function routeOf({ protocol, host, pathname, search }: URL): string {
  const path = /^https?:$/.test(protocol) ? pathname : host + pathname;
  return `/${path.replace(/^\/+/, '')}${search}`;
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
