/** Addresses within the web app. */
import { trimTrailingSlashes } from '@/sync/server/endpointPolicy';

export const WEB_CALLBACK_PATH = '/oauth/callback';

/** Browsers read a backslash as a slash and drop controls, so either could turn a path into another site's address. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const LEAVES_THE_SITE = /^\/\/|[\\\u0000-\u0020]/;

/** The prefix under which the web app is served. It is empty, since the app is at the root of its origin. */
export function webBasePath(): string {
  return '';
}

export function publicAssetPath(path: string): string {
  return webBasePath() + withLeadingSlash(path);
}

export function webAppUrl(path: string, origin: string): string {
  return trimTrailingSlashes(origin) + publicAssetPath(path);
}

/** The route to go back to after a sign-in; the home for a path that might lead out of the app, or back to the sign-in. */
export function safeWebReturnTo(path: string, base = webBasePath()): string {
  const route = path.startsWith('/') ? withoutBase(path, base) : null;
  const decoded = route && decodedPathname(route);
  if (!route || !decoded || LEAVES_THE_SITE.test(route) || LEAVES_THE_SITE.test(decoded)) return '/';
  return `${decoded}/`.startsWith(`${WEB_CALLBACK_PATH}/`) ? '/' : route;
}

function withoutBase(path: string, base: string): string | null {
  if (!path.startsWith(base)) return path;
  const rest = path.slice(base.length);
  return /^($|[/?])/.test(rest) ? withLeadingSlash(rest) : null;
}

function decodedPathname(path: string): string | null {
  try {
    return decodeURIComponent(path.replace(/[?#].*/s, ''));
  } catch {
    return null;
  }
}

function withLeadingSlash(path: string): string {
  return path.startsWith('/') ? path : `/${path}`;
}
