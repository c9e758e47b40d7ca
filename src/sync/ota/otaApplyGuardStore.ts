/** Keeps the apply guard from one launch to the next. Where the device can't store it, updates go on without a guard. */
import { openKeyValueStore } from '@/platform/keyValueStore';
import {
  applyFailedBefore,
  EMPTY_GUARD,
  guardStateText,
  markApplying,
  type OtaGuardState,
  parseGuardState,
  settleOnLaunch,
} from './otaApplyGuard';

const GUARD_KEY = 'ota-apply-guard';

let isSettled = false;

export function otaApplyFailedBefore(updateId: string | null): boolean {
  return applyFailedBefore(readGuard(), updateId);
}

export function rememberApplying(updateId: string | null, at = Date.now()): void {
  writeGuard(markApplying(readGuard(), updateId, at));
}

/** Returns the update that the last restart was to apply and did not. Only the first call of a launch returns it. */
export function settleOtaApplyOnLaunch(runningId: string | null, now = Date.now()): string | null {
  if (isSettled) return null;
  isSettled = true;
  const { state, failedId } = settleOnLaunch(readGuard(), runningId, now);
  writeGuard(state);
  return failedId;
}

function readGuard(): OtaGuardState {
  try {
    return parseGuardState(openGuardStore().getString(GUARD_KEY));
  } catch {
    return EMPTY_GUARD;
  }
}

function writeGuard(state: OtaGuardState): void {
  try {
    openGuardStore().set(GUARD_KEY, guardStateText(state));
  } catch {
    // A full device must not keep an update from being applied.
  }
}

function openGuardStore() {
  return openKeyValueStore(GUARD_KEY);
}
