/** What kind of link a text is, and who opens it. */

/** The schemes under which the system hands links to this app. */
export const APP_LINK_SCHEMES: ReadonlySet<string> = new Set(['norvo-host', 'norvo', 'pellu']);

/** STAND-IN: host plugins may declare further ones, once the app reads their lists. */
export const OS_HANDLED_LINK_SCHEMES: ReadonlySet<string> = new Set(['mailto', 'tel', 'sms']);

/** The pane is the desktop's own browser, beside the conversation. */
export type LinkDecision = 'in-app-route' | 'in-app-pane' | 'os' | 'blocked';

/** In lower case, without its colon. */
export function linkScheme(link: string): string | null {
  return /^([a-z][a-z\d+.-]*):/i.exec(link.trim())?.[1]?.toLowerCase() ?? null;
}

export function isWebLink(link: string): boolean {
  const scheme = linkScheme(link);
  return scheme === 'http' || scheme === 'https';
}

/** Mail, calls and messages. */
export function isNativeOsHandledLink(link: string): boolean {
  return OS_HANDLED_LINK_SCHEMES.has(linkScheme(link) ?? '');
}

/** Phones know what to do with any link. A desktop system would start programs, so there the unknown ones are blocked. */
export function routeLink(link: string, onDesktopHost: boolean): LinkDecision {
  if (APP_LINK_SCHEMES.has(linkScheme(link) ?? '')) return 'in-app-route';
  if (!onDesktopHost) return 'os';
  if (isWebLink(link)) return 'in-app-pane';
  return isNativeOsHandledLink(link) ? 'os' : 'blocked';
}
