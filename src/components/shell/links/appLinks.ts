import { interactionRouteFromDeepLink } from '@/attention/interactionLinks';
import { APP_LINK_SCHEMES, isNativeOsHandledLink, linkScheme } from '@/utils/externalLinks';
import { parsePluginActionLink } from '@/utils/pluginActionLink';
import { namesOtherSite } from '@/utils/routePath';

/** The route that a link to the app names. What returns from a sign-in is no route: the sign-in hears it itself. */
export function appLinkToRoutePath(link: string, extraSchemes: readonly string[] = []): string | null {
  const scheme = linkScheme(link);
  if (!scheme || !(APP_LINK_SCHEMES.has(scheme) || extraSchemes.includes(scheme))) return null;
  const rest = link.trim().replace(/^[^:]+:\/*/, '');
  const place = /^[^/?]*/.exec(rest)?.[0].toLowerCase();
  if (place === 'auth') return null;
  if (place === 'interact') return interactionRouteFromDeepLink(link);
  return namesOtherSite(`/${rest}`) ? null : `/${rest}`;
}

/** Whether the app opens a link itself: its own ones, and at wish those of mail, calls and messages. */
export function mobileLinkNeedsOwnHandler(link: string, alsoOsHandled: boolean): boolean {
  if (parsePluginActionLink(link) || appLinkToRoutePath(link)) return true;
  return alsoOsHandled && isNativeOsHandledLink(link);
}
