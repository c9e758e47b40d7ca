/** Hooks for settings, the profile and the status of the app itself. */
import { useShallow } from 'zustand/react/shallow';
import type { Settings } from '../settings/accountSettings';
import type { LocalProxyUsage } from '../settings/localProxyUsage';
import type { LocalSettings } from '../settings/localSettings';
import type { Profile } from '../settings/profile';
import { enginePort } from './enginePort';
import { storage, useStorage } from './storage';
import type { StorageState } from './types';

/**
 * Causes a render when one of the settings changes, since the shallow comparison looks at each
 * top-level field; a new object with the same values causes none. A component that reads a single
 * setting renders less often with `useSetting`.
 */
export function useSettings(): Settings {
  return useStorage(useShallow((state) => state.settings));
}

/**
 * For a setting that is a list or an object, the earlier reference is kept while its entries are
 * the same, so it can stand in a dependency list. Entries nested deeper are compared by reference.
 */
export function useSetting<Key extends keyof Settings>(key: Key): Settings[Key] {
  return useStorage(useShallow((state) => state.settings[key]));
}

/** A change applies at once and is synced to the user's other devices. */
export function useSettingMutable<Key extends keyof Settings>(
  key: Key,
): [Settings[Key], (value: Settings[Key]) => void] {
  // Passes on an object with this one key, not the settings as last rendered, so that no stale
  // copy of the other settings goes along.
  return [useSetting(key), (value) => enginePort.applySettings({ [key]: value })];
}

export function useLocalSettings(): LocalSettings {
  return useStorage(useShallow((state) => state.localSettings));
}

export function useLocalSetting<Key extends keyof LocalSettings>(key: Key): LocalSettings[Key] {
  return useStorage(useShallow((state) => state.localSettings[key]));
}

export function useLocalSettingMutable<Key extends keyof LocalSettings>(
  key: Key,
): [LocalSettings[Key], (value: LocalSettings[Key]) => void] {
  // Writes to the store itself, without the engine port that `useSettingMutable` goes through.
  return [useLocalSetting(key), (value) => storage.getState().applyLocalSettings({ [key]: value })];
}

export function useLocalProxyUsage(): LocalProxyUsage {
  return useStorage(useShallow((state) => state.localProxyUsage));
}

export function useProfile(): Profile {
  return useStorage(useShallow((state) => state.profile));
}

/**
 * Starts as false and is turned true by `applyReady`; no status action turns it back.
 */
export function useIsDataReady(): boolean {
  return useStorage((state) => state.isDataReady);
}

export type SocketState = {
  status: StorageState['socketStatus'];
  lastConnectedAt: number | null;
  lastDisconnectedAt: number | null;
};

/**
 * The selector builds a new object at each call. Without `useShallow` that object would count as a
 * change each time, even when the three values are the same. Both times are null until the first
 * change of their kind.
 */
export function useSocketStatus(): SocketState {
  return useStorage(
    useShallow((state) => ({
      status: state.socketStatus,
      lastConnectedAt: state.socketLastConnectedAt,
      lastDisconnectedAt: state.socketLastDisconnectedAt,
    })),
  );
}

export function useRealtimeStatus(): StorageState['realtimeStatus'] {
  return useStorage((state) => state.realtimeStatus);
}

export function useRealtimeMode(): StorageState['realtimeMode'] {
  return useStorage((state) => state.realtimeMode);
}

export function useRealtimeSessionId(): string | null {
  return useStorage((state) => state.realtimeSessionId);
}

/**
 * Lies between 0 and 1, since `setRealtimeVoiceLevel` clamps what it is given.
 */
export function useRealtimeVoiceLevel(): number {
  return useStorage((state) => state.realtimeVoiceLevel);
}
