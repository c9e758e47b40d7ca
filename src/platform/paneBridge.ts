/**
 * Sends messages from the app's pages in the desktop's browser pane to its other windows, since such a page can't reach
 * the machine itself. Phones have neither such pages nor broadcast channels.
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

/** Returns false where there are no broadcast channels. */
export function postPaneBridgeMessage(kind: string, payload: Readonly<Record<string, unknown>>): boolean {
  const channel = createCefPaneBridgeChannel();
  if (!channel) return false;
  channel.postMessage({ kind, payload });
  // Closing the channel at once could drop the message.
  setTimeout(() => channel.close(), 0);
  return true;
}
