import { openExternalUrl } from '@/utils/openExternalUrl';

/**
 * Shows a page in the browser pane beside a conversation.
 * STAND-IN: until the pane is built, the system's browser opens it, as on a computer that has no pane.
 */
export async function openCefBrowserPane(url: string, _sessionId?: string): Promise<void> {
  await openExternalUrl(url);
}
