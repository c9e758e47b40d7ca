/**
 * The responses to notifications that the app has acted on. The system reports a response again after a reload of the
 * app, and Android also when the user opens an app that it has ended since.
 */
import { sha256Hex } from '@/encryption/sha256';
import { openKeyValueStore } from '@/platform/keyValueStore';

const KEY = 'digests';
const KEPT_MAX = 200;
const DIGEST_DIGITS = 16;

/** Outlives a sign-out, which reloads the app as well. */
const store = openKeyValueStore('handled-responses');

/** In case the store can't be written. */
let handled = (store.getString(KEY) ?? '').split(' ');

/** True once for each response, which then counts as handled. */
export function takeResponse(key: string): boolean {
  // A key may contain words of the user.
  const digest = sha256Hex(new TextEncoder().encode(key)).slice(0, DIGEST_DIGITS);
  if (handled.includes(digest)) return false;
  handled = [...handled, digest].slice(-KEPT_MAX);
  try {
    store.set(KEY, handled.join(' '));
  } catch {
    // The response is handled all the same. It might be handled again after a restart.
  }
  return true;
}
