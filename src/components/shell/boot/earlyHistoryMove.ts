import { reloadApp } from '@/platform/reloadApp';

/**
 * The router reads the address at once, but can't follow the browser's history before the first screen: it would overwrite
 * the entry to which the user goes back meanwhile. The app therefore starts again, from that entry. Returns the function that
 * ends this.
 */
export function restartOnHistoryMove(): () => void {
  if (typeof history === 'undefined') return () => {};
  const restart = (event: Event) => {
    event.stopImmediatePropagation();
    void reloadApp();
  };
  addEventListener('popstate', restart, { capture: true });
  return () => removeEventListener('popstate', restart, { capture: true });
}
