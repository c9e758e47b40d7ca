/** "Still this account?": the one check for whatever is written after a wait. */
import { mobileCacheGeneration } from '../cache/cacheScope';
import { getServerConfigGeneration } from './serverConfig';

let accountChanges = 0;

/**
 * Call it before the wait, and the returned check after it. The check is false from the moment the user signs out, the
 * sign-in expires, another account signs in or another server is chosen. A renewed token changes nothing.
 */
export function captureAccount(): () => boolean {
  const captured = stamp();
  return () => stamp() === captured;
}

/** For the sync engine and the sign-in, when another account takes the place of the last one. */
export function noteAccountChange(): void {
  accountChanges += 1;
}

/** Each of these counters only grows, so their sum stays the same only while all of them do. */
function stamp(): number {
  return accountChanges + mobileCacheGeneration() + getServerConfigGeneration();
}
