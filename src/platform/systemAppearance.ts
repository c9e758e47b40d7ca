/** The system's own light or dark scheme, and the colours outside the app's views. Nothing here ever fails. */
export type ColorScheme = 'light' | 'dark';

/** Null where the system reports none. */
export function systemColorScheme(): ColorScheme | null {
  const query = darkQuery();
  if (!query) return null;
  return query.matches ? 'dark' : 'light';
}

export function onSystemColorSchemeChange(listener: () => void): () => void {
  const query = darkQuery();
  query?.addEventListener('change', listener);
  return () => query?.removeEventListener('change', listener);
}

/** Browsers can't force their own scheme. */
export function forceNativeColorScheme(_scheme: ColorScheme | null): void {}

export function setSystemBackground(color: string): void {
  // The first call comes while the bundle loads, possibly before the document has a body.
  if (typeof document !== 'undefined' && document.body) document.body.style.backgroundColor = color;
}

function darkQuery(): MediaQueryList | null {
  if (typeof window === 'undefined' || !window.matchMedia) return null;
  return window.matchMedia('(prefers-color-scheme: dark)');
}
