import { interactionRouteFromDeepLink } from '@/attention/interactionLinks';
import { APP_LINK_SCHEMES, isNativeOsHandledLink, linkScheme } from '@/utils/externalLinks';
import { parsePluginActionLink } from '@/utils/pluginActionLink';
import { namesOtherSite } from '@/utils/routePath';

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
  return namesOtherSite(`/${rest}`) ? null : `/${rest}`;
}

/**
 * Whether the app must open the link itself. This is so for its own links, and with `alsoOsHandled` for those
 * of mail, calls and messages.
 */
export function mobileLinkNeedsOwnHandler(link: string, alsoOsHandled: boolean): boolean {
  if (parsePluginActionLink(link) || appLinkToRoutePath(link)) return true;
  return alsoOsHandled && isNativeOsHandledLink(link);
}
