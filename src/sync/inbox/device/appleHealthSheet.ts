/** Asks for the app's own explanation of what it reads from Apple Health; `AppleHealthSheetHost` shows it. */
import { createStore } from 'zustand';
import type { DevicePermission } from '@/platform/devicePermission';

export type AppleHealthSheetResult = 'authorize' | 'manage' | 'dismiss';

export type AppleHealthSheetRequest = {
  /** Opened by the user from the list of connectors, or because an agent asks for health data. */
  mode: 'entry' | 'agent';
  /** Null while it is not known. */
  state: DevicePermission | null;
  settle: (result: AppleHealthSheetResult) => void;
};

/** The system's own prompt would otherwise appear while the dialog still closes, and close with it. */
export const APPLE_HEALTH_SHEET_SETTLE_MS = 700;

export const appleHealthSheetStore = createStore<{ request: AppleHealthSheetRequest | null }>(() => ({
  request: null,
}));

/** Takes the place of a sheet that is open, which then counts as dismissed. */
export function openAppleHealthSheet(
  mode: AppleHealthSheetRequest['mode'],
  state: DevicePermission | null,
): Promise<AppleHealthSheetResult> {
  const replaced = appleHealthSheetStore.getState().request;
  return new Promise((settle) => {
    appleHealthSheetStore.setState({ request: { mode, state, settle } });
    replaced?.settle('dismiss');
  });
}

export function closeAppleHealthSheet(
  result: AppleHealthSheetResult,
  delayMs = APPLE_HEALTH_SHEET_SETTLE_MS,
): void {
  const { request } = appleHealthSheetStore.getState();
  if (!request) return;
  appleHealthSheetStore.setState({ request: null });
  setTimeout(() => request.settle(result), delayMs);
}
