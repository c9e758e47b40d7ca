/** The app's own pages among those that the browser pane shows. */
import { hostCommand } from '@/platform/desktopHostCommands';
import { isTauri } from '@/utils/tauri';

const NEW_TAB_PAGE = '/cef-newtab.html';
const SESSION_PAGE = '/pane/session/';
/** Only the path counts, so any origin serves for an address without one. */
const ANY_ORIGIN = 'http://localhost';

export function isNorvoNewTabUrl(url: string | null | undefined): boolean {
  const address = url?.trim();
  return !address || address === 'about:blank' || address.endsWith(NEW_TAB_PAGE);
}

/** A conversation in a tab of the pane. */
export function isCefPaneSessionUrl(url: string | null | undefined): boolean {
  if (!url) return false;
  try {
    return new URL(url, ANY_ORIGIN).pathname.startsWith(SESSION_PAGE);
  } catch {
    return url.includes(SESSION_PAGE);
  }
}

export function pluginPageUrl(pluginId: string, page: string): string {
  return `norvo-plugin://${encodeURIComponent(pluginId)}/${encodeURIComponent(page)}`;
}

/** The pane then finds the page at its address. Only the desktop host has one. */
export async function registerPluginPageContent(pluginId: string, page: string, html: string): Promise<void> {
  if (isTauri()) await hostCommand('register_plugin_page_content', { pluginId, page, html });
}
