/** Where the app is, for code outside screens. The root layout keeps it up to date. */
let current = '';

export function setCurrentRoute(pathname: string | null | undefined): void {
  current = pathname?.split(/[?#]/)[0] ?? '';
}

/** Empty before the first screen. */
export function currentRoute(): string {
  return current;
}
