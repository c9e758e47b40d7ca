import { useEffect, useState } from 'react';
import { hasBrowserPane } from '@/sync/browserPane/paneToggle';
import { failureWords } from '@/text/failureWords';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import {
  closePluginPane,
  enqueuePluginPaneLifecycle,
  openPluginPane,
  type PluginPanePage,
  pluginPaneKey,
} from './pluginPaneLifecycle';

export type ShownPluginPane = PluginPanePage & { visible: boolean };

/** Returns the reason why the page could not open in the pane, or null. */
export function usePluginPane({
  visible,
  machineId,
  pluginId,
  page,
  projectDir,
  ownerSessionId,
}: ShownPluginPane): string | null {
  const [error, setError] = useState<string | null>(null);
  useEffect(() => {
    if (!visible || !hasBrowserPane()) return;
    const shown = { machineId, pluginId, page, projectDir, ownerSessionId };
    const paneKey = pluginPaneKey(pluginId);
    let isWanted = true;
    let isOpened = false;
    enqueuePluginPaneLifecycle(paneKey, async () => {
      if (!isWanted) return;
      isOpened = true;
      await openPluginPane(shown);
    }).catch((failure) => {
      if (isWanted) setError(failureWords(failure));
    });
    return () => {
      isWanted = false;
      setError(null);
      enqueuePluginPaneLifecycle(paneKey, async () => {
        if (isOpened) await closePluginPane(shown);
      }).catch((failure) => frontendLog(`[plugin-pane] closing failed: ${errorText(failure)}`, 'warn'));
    };
  }, [visible, machineId, pluginId, page, projectDir, ownerSessionId]);
  return visible ? error : null;
}
