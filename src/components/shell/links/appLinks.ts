import { interactionRouteFromDeepLink } from '@/attention/interactionLinks';
import { APP_LINK_SCHEMES, linkScheme } from '@/utils/externalLinks';

/** The route that a link to the app names. What returns from a sign-in is no route: the sign-in hears it itself. */
export function appLinkToRoutePath(link: string, extraSchemes: readonly string[] = []): string | null {
  const scheme = linkScheme(link);
  if (!scheme || !(APP_LINK_SCHEMES.has(scheme) || extraSchemes.includes(scheme))) return null;
  const rest = link.trim().replace(/^[^:]+:\/*/, '');
  const place = /^[^/?]*/.exec(rest)?.[0].toLowerCase();
  if (place === 'auth') return null;
  return place === 'interact' ? interactionRouteFromDeepLink(link) : `/${rest}`;
}
