/**
 * Store actions for the status of the app itself: its data, its updates, the voice session and the connection to the server.
 */
import type { StatusActions, StorageGet, StorageSet } from './actionTypes';

export function createStatusActions(set: StorageSet, get: StorageGet): StatusActions {
  return {
    applyReady: () => set({ isDataReady: true }),
    setSessionsSyncing: (sessionsSyncing) => {
      // Each `set` with an object wakes the store's subscribers, even when the value is the same,
      // so a repeated value is dropped here.
      if (get().sessionsSyncing !== sessionsSyncing) set({ sessionsSyncing });
    },

    applyNativeUpdateStatus: (nativeUpdateStatus) => set({ nativeUpdateStatus }),
    applyDesktopUpdateStatus: (desktopUpdateStatus) => set({ desktopUpdateStatus }),
    setShowDesktopUpdateModal: (showDesktopUpdateModal) => set({ showDesktopUpdateModal }),

    setRealtimeStatus: (realtimeStatus) => set({ realtimeStatus }),
    setRealtimeMode: (realtimeMode) => set({ realtimeMode }),
    setRealtimeSessionId: (realtimeSessionId) => set({ realtimeSessionId }),
    // The inner call lifts a negative level to 0 and the outer one caps it at 1: -2 becomes 0, 1.7
    // becomes 1, and 0.4 stays.
    setRealtimeVoiceLevel: (level) => set({ realtimeVoiceLevel: Math.min(1, Math.max(0, level)) }),

    // Each time is overwritten by its own kind of status alone, so the last connection stays known
    // while the app is offline. An `error` followed by `disconnected` moves the second time
    // forward.
    setSocketStatus: (socketStatus) => {
      const now = Date.now();
      switch (socketStatus) {
        case 'connected':
          return set({ socketStatus, socketLastConnectedAt: now });
        case 'disconnected':
        case 'error':
          return set({ socketStatus, socketLastDisconnectedAt: now });
        // An attempt is neither up nor down, so both times stay.
        case 'connecting':
          return set({ socketStatus });
      }
    },
  };
}
