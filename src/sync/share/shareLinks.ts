/** Links by which other apps hand something to this one. Today nothing can be shared with it, so no link is one. */

export function shareRouteFromDeepLink(_link: string): string | null {
  return null;
}
