import { openConversation } from '@/components/navigation/useOpenConversation';
import { type PaneEventBridge, registerBrowserPaneListeners } from '@/sync/browserPane/paneListeners';

/** Handles the host's requests to open a page, which also opens the conversation that it belongs to. */
export function listenToBrowserPanes(bridge: PaneEventBridge): Promise<void> {
  return registerBrowserPaneListeners(bridge, openConversation);
}
