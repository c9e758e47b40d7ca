import { interactionRouteFromDeepLink } from '@/attention/interactionLinks';
import { isIosE2EBuild } from '@/config/storefrontPolicy';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { loadLocalSettings } from '@/sync/settings/persistence';
import { APP_LINK_SCHEMES, isNativeOsHandledLink, linkScheme } from '@/utils/externalLinks';
import { decodePathPart, namesOtherSite } from '@/utils/routePath';
import { parsePluginActionLink } from './pluginActionLink';

/**
 * Returns the route of a link to the app. Links that return from a sign-in have none, since the sign-in
 * handles them itself.
 */
export function appLinkToRoutePath(link: string, extraSchemes: readonly string[] = []): string | null {
  const scheme = linkScheme(link);
  if (!scheme || !(APP_LINK_SCHEMES.has(scheme) || extraSchemes.includes(scheme))) return null;
  const rest = link.trim().replace(/^[^:]+:\/*/, '');
  const place = /^[^/?]*/.exec(rest)?.[0].toLowerCase();
  if (place === 'auth') return null;
  if (place === 'interact') return interactionRouteFromDeepLink(link);
  const route = `/${rest}`;
  return namesOtherSite(route) || isClosedToLinks(route) ? null : route;
}

/**
 * Whether the route leads to a developer page, while this device is no developer's. Such pages show texts from their
 * address as if the app had written them, and load what it names.
 */
export function isClosedToLinks(route: string): boolean {
  // The router also resolves dots and escapes, and skips the names of groups.
  const path = parseUrl(`https://app${route}`)?.pathname ?? route;
  const [page = ''] = path
    .split('/')
    .map(decodePathPart)
    .filter((part) => part && !/^\(.*\)$/.test(part));
  return ['dev', 'demo'].includes(page) && !loadLocalSettings().devModeEnabled && !isIosE2EBuild();
}

/**
 * Whether the app must open the link itself. This is so for its own links, and with `alsoOsHandled` for those
 * of mail, calls and messages.
 */
export function mobileLinkNeedsOwnHandler(link: string, alsoOsHandled: boolean): boolean {
  if (parsePluginActionLink(link) || appLinkToRoutePath(link)) return true;
  return alsoOsHandled && isNativeOsHandledLink(link);
}
