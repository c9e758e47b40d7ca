/** Where the page of a vendor may lead while the user authorizes a connector. */
import { isOpenableByPlugins, linkScheme } from '@/utils/externalLinks';
import { isLoopbackCallbackUrl } from '../hostPlugins/subscriptionOAuth';
import type { ConnectorAuthTarget } from './connectorAuthTarget';

const PAGE_SCHEMES: ReadonlySet<string> = new Set(['http', 'https', 'about', 'blob', 'data']);
const SCHEME = /^[a-z][a-z\d+.-]*$/;

/** The link that opens the vendor's own app. None for schemes by which a page could start programs. */
export function resolveCompanionAppUrl({
  appLaunchUrl = '',
  appSchemes = [],
}: Pick<ConnectorAuthTarget, 'appLaunchUrl' | 'appSchemes'>): string | null {
  const launch = appLaunchUrl.trim();
  if (isAppLink(launch)) return launch;
  const links = appSchemes
    .map((scheme) => scheme.trim().toLowerCase().split(':', 1)[0] ?? '')
    .filter((scheme) => SCHEME.test(scheme))
    .map((scheme) => `${scheme}://`);
  return links.find(isAppLink) ?? null;
}

/**
 * "callback" is the vendor's answer, at an address on this device; "app" a link for another app. Anything else that is no
 * page is "blocked".
 */
export function authNavigation(url: string): 'page' | 'callback' | 'app' | 'blocked' {
  if (isLoopbackCallbackUrl(url)) return 'callback';
  const scheme = linkScheme(url);
  if (!scheme || PAGE_SCHEMES.has(scheme)) return 'page';
  return isAppLink(url) ? 'app' : 'blocked';
}

/** Why the vendor gives no access, such as a user who has declined; null when it does. */
export function refusalInCallback(url: string): string | null {
  const query = new URLSearchParams(/\?([^#]*)/.exec(url)?.[1]);
  return query.has('error') ? query.get('error_description') || query.get('error') || 'error' : null;
}

function isAppLink(url: string): boolean {
  const scheme = linkScheme(url);
  return scheme !== 'http' && scheme !== 'https' && isOpenableByPlugins(url);
}
