/** Registers this phone for notifications about the replies to what the user has shared with a persona. */
import { useEffect } from 'react';
import { ensureCompanionDevice } from '@/companion/companionDevices';
import { companionStore } from '@/companion/companionStore';
import { enableReplyNotifications, primeReplyNotifications } from '@/companion/replyNotifications';
import { watchAppState } from '@/platform/appState';
import { platformName } from '@/platform/runningApp';
import { frontendLog } from '@/utils/tauri';
import { authedFetch } from '../api/authedFetch';
import { getServerUrl } from '../server/serverConfig';

export function enableShareReplyNotifications(): void {
  // A quick ask can come from a browser, which gets no notifications and would be listed as one more phone.
  if (platformName() === 'web') return;
  enableReplyNotifications(companionStore(), getServerUrl());
  void prime();
}

/** Registers now and at each return to the app, if the user has shared anything by this server. */
export function useShareReplyNotifications(enabled: boolean): void {
  useEffect(() => {
    if (!enabled) return;
    void prime();
    return watchAppState((active) => {
      if (active) void prime();
    });
  }, [enabled]);
}

async function prime(): Promise<void> {
  try {
    await primeReplyNotifications({
      kv: companionStore(),
      serverUrl: getServerUrl(),
      fetch: authedFetch,
      ensureDevice: ensureCompanionDevice,
    });
  } catch (error) {
    // The share is sent; its reply shows in the app all the same.
    frontendLog(`[share] reply-notify prime failed: ${error}`, 'warn');
  }
}
