/** Makes the desktop's browser pane follow the conversation on screen and the app's theme. */
import { useEffect } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { isCefPaneRoute } from '@/platform/paneBridge';
import { paneActivationPolicyFor } from '@/sync/browserPane/activationPolicy';
import { activateCefBrowserPaneSession } from '@/sync/browserPane/paneActivation';
import { logPane } from '@/sync/browserPane/paneHost';
import { syncCefBrowserPaneTheme } from '@/sync/browserPane/paneTheme';
import type { WobbaHomeMode } from '@/sync/personas/homeMode';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { errorText } from '@/utils/errorText';
import { installPaneDebugHandle } from './paneDebugHandle';

/**
 * Debug handle, theme and activation have separate effects, so that a change of theme, for
 * example, doesn't activate the session's pane again.
 */
export function useBrowserPaneSync(visibleSessionId: string | null, homeMode: WobbaHomeMode): void {
  const { theme } = useUnistyles();
  const policy = paneActivationPolicyFor(homeMode);
  const isPaneWindow = isCefPaneRoute();
  const isDeveloper = useLocalSetting('devModeEnabled');
  useEffect(() => {
    // Returns the removal as the effect's cleanup, so the handle disappears when developer mode is
    // turned off or the component unmounts.
    if (isDeveloper) return installPaneDebugHandle();
  }, [isDeveloper]);

  useEffect(() => {
    syncCefBrowserPaneTheme(theme).catch((error) =>
      logPane(`failed to sync theme: ${errorText(error)}`, 'warn'),
    );
  }, [theme]);

  useEffect(() => {
    // A window that shows the pane's own route activates no session, though the theme is still
    // synced from there.
    if (isPaneWindow) return;
    // A null id is passed on instead of skipped, so leaving a conversation for a screen without
    // one reaches the pane as well. A failure is logged and not retried until the session, policy
    // or window kind changes.
    activateCefBrowserPaneSession(visibleSessionId, { policy }).catch((error) => {
      const session = visibleSessionId ?? 'none';
      const reason = errorText(error);
      logPane(`Failed to activate session pane ${session}: ${reason}`, 'warn');
    });
  }, [visibleSessionId, policy, isPaneWindow]);
}
