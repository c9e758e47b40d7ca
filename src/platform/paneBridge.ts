/**
 * From the app's pages in the desktop's browser pane to its other windows: such a page has no way to the machine of its
 * own. Phones have no broadcast channels, and no such pages.
 */
const CHANNEL = 'norvo.cefPaneBridge';

export function isCefPaneRoute(): boolean {
  return typeof location !== 'undefined' && location.pathname.startsWith('/pane/');
}

/** Null where there are no broadcast channels. */
export function createCefPaneBridgeChannel(): BroadcastChannel | null {
  try {
    return new BroadcastChannel(CHANNEL);
  } catch {
    return null;
  }
}

/** False when nobody can hear it. */
export function postPaneBridgeMessage(kind: string, payload: Readonly<Record<string, unknown>>): boolean {
  const channel = createCefPaneBridgeChannel();
  if (!channel) return false;
  channel.postMessage({ kind, payload });
  // Closed at once, it could take the message with it.
  setTimeout(() => channel.close(), 0);
  return true;
}
