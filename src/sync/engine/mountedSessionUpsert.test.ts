/*
 * Checks the verdict on a pushed row case by case against one stored session with seq 5, updatedAt
 * 50 and a last message of seq 7. Each table row names its change to the pushed row and the
 * expected verdict, for an open session whose newest loaded message is of time 50 unless it says
 * otherwise.
 */
import { expect, test } from 'vitest';
import { mergeSessionRow } from '../store/mergeSessionRow';
import { sessionRow } from '../store/testRecords.fixture';
import type { IncomingSession } from '../store/types';
import { type MountedSessionUpsert, mountedSessionUpsert } from './mountedSessionUpsert';

const place = { path: '/work', host: 'desk' };
const previewOf = (seq: number) => ({ text: 'Hello', at: 1, seq });
const stored = mergeSessionRow(
  undefined,
  sessionRow({ seq: 5, updatedAt: 50, lastMessagePreview: previewOf(7) }),
);
const newer = { seq: 5, updatedAt: 60 };

// The clock case applies although 49 is below 50, because its message 8 is newer than 7. With
// message 7 the same time is ignored.
test.each<[string, Partial<IncomingSession>, MountedSessionUpsert, { open?: false; newest?: number }?]>([
  ['newer than all that is there', newer, 'recover'],
  ['newer, of a session that nobody looks at', newer, 'apply', { open: false }],
  ['newer, of an archived session', { ...newer, projection: archived() }, 'apply'],
  ['newer, whose messages have come already', newer, 'apply', { newest: 60 }],
  ['the same again', { seq: 5, updatedAt: 50 }, 'apply'],
  ['older', { seq: 5, updatedAt: 49, lastMessagePreview: previewOf(7) }, 'ignore'],
  ['of a clock that was set back', { seq: 5, updatedAt: 49, lastMessagePreview: previewOf(8) }, 'apply'],
  ['older by its number', { seq: 4, updatedAt: 60 }, 'ignore'],
  ['of another machine', { ...newer, metadata: { ...place, machineId: 'other' } }, 'ignore'],
  ['of another owner', { ...newer, ownerSessionId: 'o' }, 'ignore'],
  ['of another parent', { ...newer, projection: { lineage: { parentThreadId: 'p' } } }, 'ignore'],
])('a row %s', (_name, change, verdict, { open = true, newest = 50 } = {}) => {
  // With 50 as the newest, a row of 60 gives `recover`. With 60 the open transcript already
  // reaches the row, which gives `apply`.
  const messages = [{ createdAt: newest }, { createdAt: 1 }];
  expect(mountedSessionUpsert(stored, sessionRow(change), open, messages)).toBe(verdict);
});

test('a session that is not there is taken in, one without a machine never changed', () => {
  expect(mountedSessionUpsert(undefined, sessionRow(newer), true, undefined)).toBe('apply');
  // Without a stored machineId no row can be matched to the session, so even a newer one is
  // ignored.
  expect(mountedSessionUpsert({ ...stored, metadata: null }, sessionRow(newer), true, undefined)).toBe(
    'ignore',
  );
});

function archived(): IncomingSession['projection'] {
  const shown = { showInHistory: true, showInWorkItems: true, showInBackgroundRuns: true, ephemeral: false };
  return { visibility: { ...shown, archived: true } };
}
