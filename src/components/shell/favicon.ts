/** Sets the icon of a browser's tab. */
import { publicAssetPath } from '@/auth/account/webPaths';
import { isTauri } from '@/utils/tauri';

/** Phones and the desktop host's windows have no tabs. */
export function canUseFavicon(): boolean {
  return typeof document !== 'undefined' && !isTauri();
}

export function updateFaviconWithNotification(): void {
  setFavicon('/favicon-active.png');
}

export function resetFavicon(): void {
  setFavicon('/favicon.png');
}

function setFavicon(path: string): void {
  if (typeof document === 'undefined') return;
  const link =
    document.querySelector<HTMLLinkElement>('link[rel="icon"]') ??
    document.head.appendChild(Object.assign(document.createElement('link'), { rel: 'icon' }));
  link.type = 'image/png';
  // Some browsers don't update the icon unless its URL is new to them.
  link.href = `${publicAssetPath(path)}?t=${Date.now()}`;
}
