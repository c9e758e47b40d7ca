/** Shows the page of a plugin as a tab of the desktop's browser pane. */
import { hostCommand } from '@/platform/desktopHostCommands';
import { pluginPageUrl } from '@/sync/browserPane/panePages';
import { getCefBrowserPaneState } from '@/sync/browserPane/paneStore';
import { openCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { fetchPluginPage, type PluginPageAddress } from '@/sync/hostPlugins/pluginPage';
import { machineStartPluginPageBridge, machineStopPluginPageBridge } from '@/sync/ops/plugins';
import { createKeyQueue } from '@/utils/keyQueue';
import { isTauri } from '@/utils/tauri';

/** The page shows in the pane of the conversation that owns it. */
export type PluginPanePage = PluginPageAddress & { projectDir?: string };

const steps = createKeyQueue();

/**
 * Runs the steps of one pane one after another: users open and close a page faster than the machine and the host
 * follow.
 */
export function enqueuePluginPaneLifecycle<T>(paneKey: string, step: () => Promise<T>): Promise<T> {
  return steps.run(paneKey, step);
}

export const pluginPaneKey = (pluginId: string) => `plugin:${pluginId}`;

export async function openPluginPane(shown: PluginPanePage): Promise<void> {
  const { machineId, pluginId, page, projectDir, ownerSessionId } = shown;
  const html = await fetchPluginPage(shown);
  // This lets the pane load the page by its URL.
  if (isTauri()) await hostCommand('register_plugin_page_content', { pluginId, page, html });
  const context = projectDir ? { project_dir: projectDir } : {};
  const paneKey = pluginPaneKey(pluginId);
  if (!(await machineStartPluginPageBridge(machineId, pluginId, paneKey, context, ownerSessionId))) {
    throw new Error('Plugin page bridge admission failed');
  }
  await openCefBrowserPane(pluginPageUrl(pluginId, page), ownerSessionId);
}

/** Works for a page that was opened only in part, too. */
export async function closePluginPane(shown: PluginPanePage) {
  await machineStopPluginPageBridge(shown.machineId, pluginPaneKey(shown.pluginId));
  const tab = pluginPaneTab(getCefBrowserPaneState(), shown);
  if (!tab) return;
  const { closeCefBrowserPaneTab } = await import('@/sync/browserPane/paneTabActions');
  await closeCefBrowserPaneTab(tab.tabId, tab.sessionId);
}

/** Brings a page to the front that is open already. */
export async function showPluginPane(shown: PluginPanePage): Promise<void> {
  const tab = pluginPaneTab(getCefBrowserPaneState(), shown);
  if (!tab) return;
  const { openCefBrowserPaneSessionTab } = await import('@/sync/browserPane/paneTabActions');
  await openCefBrowserPaneSessionTab(tab.sessionId, tab.tabId);
}

export function pluginPaneTab(
  { bySessionId, activeSessionId }: ReturnType<typeof getCefBrowserPaneState>,
  { pluginId, page, ownerSessionId }: Pick<PluginPanePage, 'pluginId' | 'page' | 'ownerSessionId'>,
): { sessionId: string; tabId: string } | null {
  const sessionId = ownerSessionId ?? activeSessionId;
  const url = pluginPageUrl(pluginId, page);
  const tab = sessionId && bySessionId.get(sessionId)?.tabs.find((row) => row.url === url);
  return tab ? { sessionId, tabId: tab.tabId } : null;
}
