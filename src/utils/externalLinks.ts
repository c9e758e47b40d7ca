/** What kind of link a text is, and who opens it. */

/** The schemes under which the system hands links to this app. */
export const APP_LINK_SCHEMES: ReadonlySet<string> = new Set(['norvo-host', 'norvo', 'pellu']);

const OS_HANDLED_LINK_SCHEMES: ReadonlySet<string> = new Set(['mailto', 'tel', 'sms']);

/** No plugin may have the system open these: they are the app's own, run scripts, read files or start programs. */
const RESERVED_EXTERNAL_LINK_SCHEMES: ReadonlySet<string> = new Set([
  'http',
  'https',
  'file',
  'javascript',
  'data',
  'vbscript',
  'blob',
  'about',
  'ftp',
  'ms-msdt',
  'search-ms',
  'ms-settings',
  'ms-officecmd',
  'shell',
  'norvo',
  'norvo-host',
  'norvo-plugin',
  'pellu',
]);

/** The pane is the desktop's own browser, beside the conversation. */
export type LinkDecision = 'in-app-route' | 'in-app-pane' | 'os' | 'blocked';

type LinkingPlugin = {
  enabled?: boolean;
  externalLinks?: { schemes: readonly string[] } | null;
};

/** Schemes that the plugins of each machine want other apps to open. They count for every link. */
const declaredSchemes = new Map<string, ReadonlySet<string>>();

/** Replaces what this machine's plugins declared before. */
export function registerPluginExternalLinkSchemes(
  machineId: string,
  plugins: readonly LinkingPlugin[],
): void {
  const schemes = plugins
    .filter(({ enabled }) => enabled !== false)
    .flatMap(({ externalLinks }) => externalLinks?.schemes ?? [])
    .map((scheme) => scheme.trim().toLowerCase())
    .filter((scheme) => /^[a-z][a-z\d+.-]*$/.test(scheme) && !RESERVED_EXTERNAL_LINK_SCHEMES.has(scheme));
  declaredSchemes.set(machineId, new Set(schemes));
}

export function resetPluginExternalLinkSchemes(): void {
  declaredSchemes.clear();
}

/** In lower case, without its colon. */
export function linkScheme(link: string): string | null {
  return /^([a-z][a-z\d+.-]*):/i.exec(link.trim())?.[1]?.toLowerCase() ?? null;
}

export function isWebLink(link: string): boolean {
  const scheme = linkScheme(link);
  return scheme === 'http' || scheme === 'https';
}

/**
 * Brackets and invisible characters can stand before an address, punctuation after it. What stands before an "@" is no host,
 * but reads like one.
 */
const ADDRESS = /^\W*(?:https?:\/\/|(?=www\.))([^\s/:?#@\\[\].][^\s/:?#@\\[\]()<>"'`*,;!…。，；！）”»]*)/i;
/** Only with an ending that no file has. */
const BARE_HOST =
  /^[^\p{L}\p{N}]*([\p{L}\p{N}][\p{L}\p{N}.-]{0,250}\.(?:com|net|org|edu|gov|info|io|cn|de|fr|es|it|jp|uk|eu|br|ru|ch|at|nl))(?![\p{L}\p{N}@-]|\.[\p{L}\p{N}])/iu;

/**
 * The host to which a link leads if its words are an address on another one. Whoever reads them would take that for the link's
 * own: nothing else shows it on a phone.
 */
export function unnamedHost(words: string, link: string): string | null {
  const named = (ADDRESS.exec(words) ?? BARE_HOST.exec(words))?.[1];
  if (!named || !isWebLink(link)) return null;
  const host = hostOf(link);
  return host === hostOf(`http://${named}`) ? null : host;
}

function hostOf(address: string): string | null {
  try {
    return new URL(address).hostname.replace(/^www\.|\.+$/g, '');
  } catch {
    return null;
  }
}

/** Mail, calls and messages, and what plugins have declared. */
export function isNativeOsHandledLink(link: string): boolean {
  const scheme = linkScheme(link) ?? '';
  return OS_HANDLED_LINK_SCHEMES.has(scheme) || [...declaredSchemes.values()].some((own) => own.has(scheme));
}

/**
 * Whether the system may open an address that a plugin answers with. A path is no address, even if it begins with a
 * drive letter.
 */
export function isOpenableByPlugins(url: string): boolean {
  const scheme = linkScheme(url) ?? '';
  return isWebLink(url) || (scheme.length > 1 && !RESERVED_EXTERNAL_LINK_SCHEMES.has(scheme));
}

/** Phones know what to do with any link. A desktop system would start programs, so there the unknown ones are blocked. */
export function routeLink(
  link: string,
  onDesktopHost: boolean,
  extraAppSchemes: readonly string[] = [],
): LinkDecision {
  const scheme = linkScheme(link) ?? '';
  if (APP_LINK_SCHEMES.has(scheme) || extraAppSchemes.includes(scheme)) return 'in-app-route';
  if (!onDesktopHost) return 'os';
  if (isWebLink(link)) return 'in-app-pane';
  return isNativeOsHandledLink(link) ? 'os' : 'blocked';
}
