/**
 * Reports to the desktop host what the user is looking at, so that it notifies of everything else. Also opens
 * the conversation of a clicked notification.
 */
import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { hostCommand } from '@/platform/desktopHostCommands';
import { parsePushOpenPayload } from '@/sync/personas/pushOpen';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { errorText } from '@/utils/errorText';
import { frontendLog, isTauri } from '@/utils/tauri';
import { homeShowsConversation } from '../home/homeDecision';
import { listenToHostEvent } from './listenToHostEvent';
import { useBrowserPaneSync } from './useBrowserPaneSync';
import { computeDesktopActivity, visibleConversationSession } from './visibleConversation';

const INACTIVE_ATTRIBUTE = 'data-app-inactive';

export function DesktopAttentionSync() {
  // The check sits in a component of its own because hooks can't be called conditionally: outside
  // the desktop app, none of those in `AttentionSync` run.
  return isTauri() ? <AttentionSync /> : null;
}

function AttentionSync() {
  const path = usePathname();
  const homeMode = useWobbaHomeMode();
  const showsConversation = homeShowsConversation({ wobbaMode: homeMode });
  // The selector returns a session id or null instead of store objects, so changes in the store
  // that leave the visible conversation the same don't render this again.
  const activeSessionId = useWobbaStore(({ wobbas, openThread, rootWobbaId }) =>
    visibleConversationSession(path, wobbas, openThread, showsConversation, rootWobbaId),
  );
  useBrowserPaneSync(activeSessionId, homeMode);
  // Read during the first render, so that the first report to the host already carries the real
  // state instead of a guess that the next effect would have to correct.
  const [appActive, setAppActive] = useState(() => readActivity().appActive);

  useEffect(() => watchActivity(setAppActive), []);
  useEffect(listenForNotificationClicks, []);
  // Reports once after mounting and then after each change of either value. A failed report is
  // only logged. It isn't repeated, so the host hears the state again only with the next change.
  useEffect(() => {
    hostCommand('update_attention_state', { activeSessionId, appActive }).catch((error) =>
      warn('Failed to update attention state', error),
    );
  }, [activeSessionId, appActive]);
  return null;
}

function readActivity() {
  return computeDesktopActivity({ visibilityState: document.visibilityState, hasFocus: document.hasFocus() });
}

function watchActivity(setAppActive: (active: boolean) => void): () => void {
  // One signal removes all three listeners at once.
  const mounted = new AbortController();
  const { signal } = mounted;
  // Reads the document anew instead of deducing the state from the event. If a blur and a
  // visibility change arrive together and yield the same `appActive`, React keeps the state and
  // the host gets no second report.
  const follow = () => {
    const { appActive, freezeAnimations } = readActivity();
    setAppActive(appActive);
    document.documentElement.toggleAttribute(INACTIVE_ATTRIBUTE, freezeAnimations);
  };
  window.addEventListener('focus', follow, { signal });
  window.addEventListener('blur', follow, { signal });
  document.addEventListener('visibilitychange', follow, { signal });
  // Sets the attribute for the first time, and catches a change of focus between the first render
  // and this effect.
  follow();
  return () => {
    mounted.abort();
    // Nothing updates the attribute after unmounting, so it would otherwise stay as the last event
    // left it.
    document.documentElement.removeAttribute(INACTIVE_ATTRIBUTE);
  };
}

function listenForNotificationClicks(): () => void {
  const mounted = new AbortController();
  const open = (payload: unknown) => {
    const target = parsePushOpenPayload(payload);
    if (target) openConversation(target.sessionId, target);
  };
  // Registering takes time, and the component may be gone before it is done. The signal covers
  // that case too, so the cleanup needs no handle to the listener.
  listenToHostEvent('notification-clicked', open, mounted.signal).catch((error) =>
    warn('Failed to register notification-clicked listener', error),
  );
  return () => mounted.abort();
}

function warn(what: string, error: unknown): void {
  frontendLog(`[DesktopAttentionSync] ${what}: ${errorText(error)}`, 'warn');
}
