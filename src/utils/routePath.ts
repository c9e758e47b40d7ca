/** The path of an address in the app, without its query. */
export function routePath(href: string | null | undefined): string {
  return href?.split('?')[0] || '/';
}

/** Returns the part unchanged if a stray percent sign keeps it from being decoded. */
export function decodePathPart(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return part;
  }
}

/**
 * The router decodes a path before it stands in the address bar, where "//name" and "/\name" are other sites and tabs
 * and line breaks don't count. The browser refuses such an address, and the screen would stay empty.
 */
export function namesOtherSite(route: string): boolean {
  return /^\/(?:[\t\n\r]|%0[9ad])*(?:[\\/]|%2f|%5c)/i.test(route);
}
