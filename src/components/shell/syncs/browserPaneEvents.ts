import { openConversation } from '@/components/wobba/useOpenConversation';
import { type PaneEventBridge, registerBrowserPaneListeners } from '@/sync/browserPane/paneListeners';

/** The host can ask for a page, and with it for the conversation that it belongs to. */
export function hearBrowserPanes(bridge: PaneEventBridge): Promise<void> {
  return registerBrowserPaneListeners(bridge, openConversation);
}
