/** What the router opens for a link that a phone's system hands to the app. */
import { interactionRouteFromDeepLink } from '@/attention/interactionLinks';
import { quickAskRouteFromDeepLink } from '@/quickAsk/quickAskLinks';
import { parseUrl, trimTrailingSlashes } from '@/sync/server/endpointPolicy';
import { shareRouteFromDeepLink } from '@/sync/share/shareLinks';
import { APP_LINK_SCHEMES, linkScheme } from '@/utils/externalLinks';

/** Read from the text: a parsed URL has its scheme in lower case whatever was written. */
const WECHAT_APP_SCHEME = /^wx[\da-f]{16}:/;

/** For an empty text the router opens nothing, and the sign-in screen below stays. */
export function redirectSystemPath({ path: link }: { path: string }): string {
  if (isAuthHandshakeLink(link)) return '';
  return (
    shareRouteFromDeepLink(link) ?? quickAskRouteFromDeepLink(link) ?? redirectInteractionSystemPath(link)
  );
}

/** The ways back from a sign-in in the browser or in WeChat. */
function isAuthHandshakeLink(link: string): boolean {
  const url = parseUrl(link);
  if (!url) return false;
  if (isAppLinkTo('auth', url)) return trimTrailingSlashes(url.pathname) === '/callback';
  return (
    WECHAT_APP_SCHEME.test(link) || (url.protocol === 'https:' && url.pathname.startsWith('/app/wechat/'))
  );
}

/** A malformed one opens the entry without a request. */
function redirectInteractionSystemPath(link: string): string {
  const url = parseUrl(link);
  return url && isAppLinkTo('interact', url) ? (interactionRouteFromDeepLink(link) ?? '/interact') : link;
}

function isAppLinkTo(host: string, url: URL): boolean {
  return APP_LINK_SCHEMES.has(linkScheme(url.href) ?? '') && url.host === host;
}
