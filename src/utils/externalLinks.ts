/** What kind of link a text is. */

/** The schemes under which the system hands links to this app. */
export const APP_LINK_SCHEMES: ReadonlySet<string> = new Set(['norvo-host', 'norvo', 'pellu']);

/** In lower case, without its colon. */
export function linkScheme(link: string): string | null {
  return /^([a-z][a-z\d+.-]*):/i.exec(link.trim())?.[1]?.toLowerCase() ?? null;
}
