import { parseUrl } from '@/sync/server/endpointPolicy';
import { APP_LINK_SCHEMES, linkScheme } from '@/utils/externalLinks';

const SESSION_ID = /^[\w-]{1,128}$/;
const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/;

/** The route of a link from the quick-ask shortcut: to the conversation that has the answer, or to its question. */
export function quickAskRouteFromDeepLink(link: string): string | null {
  const url = parseUrl(link);
  if (!APP_LINK_SCHEMES.has(linkScheme(link) ?? '') || url?.host !== 'quick-ask') return null;
  if (url.pathname === '/open') {
    const session = url.searchParams.get('session') ?? '';
    return SESSION_ID.test(session) ? `/?session=${session}` : '/';
  }
  const id = url.searchParams.get('id')?.toLowerCase() ?? '';
  return UUID.test(id) ? `/quick-ask?id=${id}` : '/quick-ask';
}
