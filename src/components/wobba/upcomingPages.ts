/**
 * STAND-IN: these pages are not built yet, and what leads to them stays out of sight. Whoever builds one takes its
 * address off this list.
 */
const UPCOMING: ReadonlySet<string> = new Set(['/dev']);

export function isPageBuilt(path: string): boolean {
  return !UPCOMING.has(path);
}
