/** Remembers that the user has signed out: nothing may then sign them in again automatically. */
import { openKeyValueStore } from '@/platform/keyValueStore';
import { errorText } from '@/utils/errorText';
import { authTrace } from './authLog';

/** A store of its own: signing out clears the default one. */
const store = openKeyValueStore('sign-out');
const MARK_KEY = 'signed-out';

export function markSignedOut(signedOut: boolean): void {
  try {
    if (signedOut) store.set(MARK_KEY, 'yes');
    else store.delete(MARK_KEY);
  } catch (error) {
    // A full store must not stop a sign-out.
    authTrace(`[auth] sign-out mark not stored: ${errorText(error)}`);
  }
}

export function hasSignedOut(): boolean {
  return store.getString(MARK_KEY) !== undefined;
}
