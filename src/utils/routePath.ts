/** The path of an address in the app, without its query. */
export function routePath(href: string | null | undefined): string {
  return href?.split('?')[0] || '/';
}

/** What a stray percent sign keeps from being decoded is taken as it stands. */
export function decodePathPart(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return part;
  }
}
