/** Whether the user has the app in front of them. A page counts while it shows; without a page the app is always active. */
export function isAppActive(): boolean {
  return typeof document === 'undefined' || document.visibilityState === 'visible';
}

export function watchAppState(listener: (active: boolean) => void): () => void {
  if (typeof document === 'undefined') return () => {};
  const onChange = () => listener(isAppActive());
  document.addEventListener('visibilitychange', onChange);
  return () => document.removeEventListener('visibilitychange', onChange);
}

/** Calls back when the user returns from another window, which may have left this one visible. */
export function watchWindowFocus(listener: () => void): () => void {
  if (typeof window === 'undefined') return () => {};
  window.addEventListener('focus', listener);
  return () => window.removeEventListener('focus', listener);
}

/** Calls back when the user turns to another window, which may leave this one visible. */
export function watchWindowBlur(listener: () => void): () => void {
  if (typeof window === 'undefined') return () => {};
  window.addEventListener('blur', listener);
  return () => window.removeEventListener('blur', listener);
}
