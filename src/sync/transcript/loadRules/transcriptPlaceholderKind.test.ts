/*
 * Pins down which placeholder stands in for a transcript without messages, and when a load that
 * failed offline is repeated. Each table row changes a few fields of a base state, so that a row
 * shows just what decides its outcome.
 */
import { expect, test } from 'vitest';
import {
  placeholderOf,
  shouldReloadAfterOnline,
  transcriptPlaceholderKind,
} from './transcriptPlaceholderKind';

const idle = { offline: false, isSyncing: false, isLoaded: false, relayError: null };

test.each([
  [{}, 'loading'],
  [{ isLoaded: true }, 'empty'],
  [{ isLoaded: true, relayError: 'load_failed' }, 'error'],
  [{ isLoaded: true, relayError: 'session_not_found' }, 'empty'],
  [{ isSyncing: true, relayError: 'load_failed' }, 'loading'],
  [{ offline: true, relayError: 'load_failed' }, 'offline'],
])('a transcript without messages that is %o shows as %s', (state, kind) => {
  expect(transcriptPlaceholderKind({ ...idle, ...state })).toBe(kind);
});

// The base of these rows is a failed load after an offline spell. Each later row breaks one
// condition, which is enough to stop the repeat.
test.each([
  [{}, true],
  [{ offline: true }, false],
  [{ isSyncing: true }, false],
  [{ wasOffline: false }, false],
  [{ relayError: 'session_not_found' }, false],
])('a load that failed offline, with %o, is repeated: %s', (state, repeats) => {
  expect(
    shouldReloadAfterOnline({ ...idle, wasOffline: true, relayError: 'machine_offline', ...state }),
  ).toBe(repeats);
});

// A loaded, empty conversation shows as offline even with its machine online, because 'empty' is
// the one writable answer that is not kept.
test.each([
  [{}, 'loading'],
  [{ relayError: 'request_timeout' }, 'error'],
  [{ isLoaded: true }, 'offline'],
  [{ isMachineOnline: false }, 'offline'],
  [{ isMachineOnline: false, isReadOnly: false, relayError: 'machine_offline' }, 'error'],
])('an earlier conversation, which is read-only, with %o shows as %s', (state, kind) => {
  const { offline: _, ...loading } = idle;
  expect(placeholderOf({ ...loading, isReadOnly: true, isMachineOnline: true, ...state })).toBe(kind);
});
