/** Links by which the phone's share extension and its quick ask open the app. */
import { parseUrl } from '@/sync/server/endpointPolicy';
import { APP_LINK_SCHEMES } from '@/utils/externalLinks';

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** The protocol includes its colon, as in `URL`. */
export function isShareHandoffScheme(protocol: string): boolean {
  return APP_LINK_SCHEMES.has(protocol.toLowerCase().replace(/:$/, ''));
}

/**
 * The route of "norvo://share?id=…"; null for any other link. Every web page can open a link, so that one only chooses
 * among the drafts that wait: it never has one sent without being asked.
 */
export function shareRouteFromDeepLink(link: string): string | null {
  const url = parseUrl(link);
  if (!url || !isShareHandoffScheme(url.protocol) || url.host !== 'share') return null;
  const id = draftIdOf(url);
  return id ? `/share?id=${id}` : '/share';
}

/** Null unless the link names a draft. */
export function draftIdOf(url: URL): string | null {
  const id = url.searchParams.get('id') ?? '';
  return UUID.test(id) ? id : null;
}
