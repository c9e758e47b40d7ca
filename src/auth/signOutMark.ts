/** Whether the user signed out last: nothing may then sign them in again unasked. */
import { openKeyValueStore } from '@/platform/keyValueStore';

/** A store of its own: signing out clears the default one. */
const store = openKeyValueStore('sign-out');
const MARK_KEY = 'signed-out';

export function markSignedOut(signedOut: boolean): void {
  if (signedOut) store.set(MARK_KEY, 'yes');
  else store.delete(MARK_KEY);
}

export function hasSignedOut(): boolean {
  return store.getString(MARK_KEY) !== undefined;
}
