/*
 * Covers the vault's client side: reading lists and states from loosely typed answers, calls to a
 * machine and to the local daemon, and how long a secret stays on the screen or in the clipboard.
 * Both transports are replaced, the socket by a spy and the daemon by a mock, so tests queue
 * answers and can tell which road a call took. Timed behaviour runs on a manual clock that moves
 * only when a test passes time. The clipboard is a fake whose reach and content the tests set
 * between steps.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { apiSocket } from '../apiSocket';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { clearCopiedSecret, copyWithAutoClear, type SecretClipboard } from './copyWithAutoClear';
import { lastOfEachDevice, nextPending, parsePending } from './pendingPairings';
import { RevealController } from './RevealController';
import { deleteVaultEntry, fetchVaultStatus, lockVault, revealVaultEntry } from './vaultClient';
import { filterVaultEntries, revealBlock, sortVaultEntries } from './vaultEntryList';
import { parseVaultEntries, parseVaultStatus, validateSecretId, vaultState } from './vaultRecords';
import { formatVaultTime, vaultEntryMeta } from './vaultTexts';

/**
 * Vitest lifts vi.mock above the imports, so the mock that its factory uses has to be hoisted too;
 * an ordinary constant would not be initialised yet.
 */
const daemon = vi.hoisted(() => ({ answer: vi.fn() }));
// The module's other exports stay real; only the call to the daemon is replaced.
vi.mock('../socket/localHost', async (original) => ({
  ...(await original<object>()),
  localOwnerOnlyRpc: daemon.answer,
}));
const road = vi.spyOn(apiSocket, 'machineRPC');
// Drops recorded calls and queued answers, so that "not called" speaks of the current test alone.
beforeEach(() => {
  road.mockReset();
});

test('entries are read from both forms of the list, each name once', () => {
  const answer = {
    entries: [
      { id: 'b', description: '   ' },
      { id: 'a', description: ' kept ' },
      { id: 'a' },
      { id: '' },
      7,
    ],
    ids: ['a', 'c', ''],
  };
  // The name "a" comes three times and keeps the description of its first entry, untrimmed. A
  // blank description becomes null, the empty names and the bare number are dropped, and the
  // result is in order of name, although "b" came first.
  expect(parseVaultEntries(answer).map(({ id, description }) => [id, description])).toEqual([
    ['a', ' kept '],
    ['b', null],
    ['c', null],
  ]);
  // Text, a negative number and zero are each no valid time and read as null, so the entry counts
  // as never used.
  const odd = { id: 'x', createdAtMs: 'soon', updatedAtMs: -1, lastUsedAtMs: 0 };
  const [entry] = parseVaultEntries({ entries: [odd] });
  expect(entry).toMatchObject({ createdAtMs: null, updatedAtMs: null, lastUsedAtMs: null });
  expect(entry && vaultEntryMeta(entry)).toBe('Never used');
});

// Only a literal true unlocks, so "yes" reads as locked. A vault that is not initialized stays so
// whatever "unlocked" says, and without "initialized" there is no state at all.
test.each([
  [{ initialized: true, unlocked: 'yes' }, 'locked'],
  [{ initialized: true, unlocked: true }, 'unlocked'],
  [{ initialized: false, unlocked: true }, 'uninitialized'],
  [{ unlocked: true }, null],
])('the status %j is %s', (status, state) => {
  expect(vaultState(parseVaultStatus(status))).toBe(state);
});

test('an earlier vault counts only while there is no new one', () => {
  const status = (initialized: boolean) => parseVaultStatus({ initialized, legacyVaultAvailable: true });
  expect([status(false)?.legacyVaultAvailable, status(true)?.legacyVaultAvailable]).toEqual([
    true,
    undefined,
  ]);
});

// Spaces around a name are accepted, one within it is not. The longest name that passes has 128
// characters.
test.each([
  [' team/git_hub.token@home-2 ', true],
  ['', false],
  ['-a', false],
  ['a..b', false],
  ['a b', false],
  ['é', false],
  ['a'.repeat(128), true],
  ['a'.repeat(129), false],
])('the name "%s" can be used: %s', (name, isSound) => {
  expect(validateSecretId(name) === null).toBe(isSound);
});

test('times are as exact as they are recent', () => {
  // Both the present and the tested times are built from local parts, so the texts are the same in
  // every time zone. Months count from 0: 5 is June.
  const now = new Date(2030, 5, 9, 12).getTime();
  expect(formatVaultTime(new Date(2030, 5, 9, 7, 5).getTime(), now)).toBe('today 07:05');
  expect(formatVaultTime(new Date(2030, 0, 2, 23, 0).getTime(), now)).toBe('Jan 2, 23:00');
  expect(formatVaultTime(new Date(2029, 11, 31).getTime(), now)).toBe('Dec 31, 2029');
});

test('the search takes words in any order, and unused entries follow by name', () => {
  const entries = parseVaultEntries({
    entries: [{ id: 'b' }, { id: 'a' }, { id: 'used', description: 'Pushes Garden notes', lastUsedAtMs: 5 }],
  });
  const ids = (list: { id: string }[]) => list.map(({ id }) => id);
  // Each word may match part of the name or description in either case: "NOTES" finds "notes", and
  // "us" is within "used". A search of blanks alone filters nothing.
  expect(ids(filterVaultEntries(entries, '  NOTES   us '))).toEqual(['used']);
  expect(filterVaultEntries(entries, '  ')).toHaveLength(3);
  expect(ids(sortVaultEntries(entries, 'recent'))).toEqual(['used', 'a', 'b']);
});

test('a refusal and a missing answer fail, and a bad name is not even sent', async () => {
  road.mockResolvedValueOnce({ success: false });
  await expect(lockVault('m')).rejects.toThrow('lock failed');
  road.mockResolvedValueOnce(null);
  await expect(fetchVaultStatus('m')).rejects.toThrow('status failed');
  // Forgets the two calls above, so that the last line proves that the bad name caused none.
  road.mockReset();
  await expect(deleteVaultEntry('m', 'a b')).rejects.toThrow('letters');
  expect(road).not.toHaveBeenCalled();
});

test('a value is read only from the daemon beside the app, and every failure has its code', async () => {
  daemon.answer.mockResolvedValueOnce({ success: true, data: { value: 'v' } });
  expect(await revealVaultEntry('a')).toEqual({ ok: true, value: 'v' });
  daemon.answer.mockResolvedValueOnce({ success: false, code: 'locked', error: 'closed' });
  expect(await revealVaultEntry('a')).toEqual({ ok: false, code: 'locked', error: 'closed' });
  // A value without "success: true" is not given out, and a code that the client does not know
  // becomes "failed".
  daemon.answer.mockResolvedValueOnce({ data: { value: 'v' }, code: 'new-code' });
  expect(await revealVaultEntry('a')).toEqual({ ok: false, code: 'failed', error: 'reveal failed' });
  // What is thrown need not be an Error; the caller still gets a result with a fixed text and no
  // rejection.
  daemon.answer.mockRejectedValueOnce('not tauri');
  expect(await revealVaultEntry('a')).toMatchObject({ code: 'failed', error: 'local daemon unavailable' });
  expect(await revealVaultEntry('a b')).toMatchObject({ code: 'invalid-id' });
  expect(road).not.toHaveBeenCalled();
});

test('values show only on the computer that holds the vault', () => {
  const here = { hasLocalDaemon: true, targetIsLocal: true, daemonSupports: true };
  expect(revealBlock(here)).toBeNull();
  expect(revealBlock({ ...here, targetIsLocal: false })).toBe('remote');
  expect(revealBlock({ ...here, daemonSupports: false })).toBe('unsupported');
});

// In seconds: "a" shows at 0 and "b" replaces it at 20. Hiding "a" then must not touch "b", nor
// may the end of the first 30 seconds, which has passed by 40. At 50 the time of "b" is up, and
// hideAll finds nothing left to report, hence a single undefined.
test('one value shows at a time, each for its full 30 seconds', () => {
  const clock = manualClock();
  const shown: (string | undefined)[] = [];
  const values = new RevealController((revealed) => shown.push(revealed?.id), clock);
  values.show('a', '1');
  clock.pass(20_000);
  values.show('b', '2');
  values.hide('a');
  clock.pass(20_000);
  expect(values.state?.id).toBe('b');
  clock.pass(10_000);
  values.hideAll();
  expect(shown).toEqual(['a', 'b', undefined]);
});

test.each([
  ['secret', ''],
  ['copied since', 'copied since'],
])('after a minute, a clipboard with "%s" is left with "%s"', async (text, left) => {
  const clock = manualClock();
  const clipboard = fakeClipboard();
  expect(await copyWithAutoClear('secret', clipboard, clock)).toBe(true);
  clipboard.text = text;
  clock.pass(60_000);
  // Clearing goes through asynchronous clipboard calls, so it may end only some time after the
  // clock has passed the minute.
  await vi.waitFor(() => expect(clipboard.text).toBe(left));
});

// Out of reach, a clipboard may read as null or as empty text; neither may be taken as a sign that
// the secret is gone.
test.each([null, ''])(
  'a clipboard that reads as %j by then is cleared once the user is back',
  async (unread) => {
    const clock = manualClock();
    const clipboard = fakeClipboard(unread);
    await copyWithAutoClear('secret', clipboard, clock);
    clipboard.isInReach = false;
    clock.pass(60_000);
    // The callback is set once the clearing has been put off; until it runs, the secret must still
    // be there.
    await vi.waitFor(() => expect(clipboard.back).toBeDefined());
    expect(clipboard.text).toBe('secret');
    clipboard.isInReach = true;
    clipboard.back?.();
    await vi.waitFor(() => expect(clipboard.text).toBe(''));
    clipboard.isInReach = false;
    expect(await copyWithAutoClear('secret', clipboard, clock)).toBe(false);
  },
);

// The columns are the text found after the reload, the time since copying, the text left at the
// end, and whether reading fails. If reading fails, the clipboard is cleared within the first
// minute but left alone a day later, when it may well hold something else.
test.each([
  ['the value', 'secret', 30_000, '', undefined],
  ['the value, days later', 'secret', 86_400_000, '', undefined],
  ['something else', 'copied since', 30_000, 'copied since', undefined],
  ['something that can not be read', 'secret', 30_000, '', 'unreadable'],
  ['something that can not be read, days later', 'copied since', 86_400_000, 'copied since', 'unreadable'],
])('after a reload, a clipboard with %s', async (_what, text, passedMs, left, isUnreadable) => {
  // Only Date is faked: it decides how much of the minute is left, while real timers and promises
  // go on working.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const clipboard = fakeClipboard();
  // Its timer ends with the page.
  await copyWithAutoClear('secret', clipboard, manualClock());
  clipboard.text = text;
  if (isUnreadable) clipboard.read = async () => null;
  vi.setSystemTime(Date.now() + passedMs);
  const clock = manualClock();
  clearCopiedSecret(clipboard, clock);
  // Stops one millisecond short of the minute: after 30,000 ms that is 29,999 more, and the text
  // must still be there. The next millisecond completes it. When the minute passed long ago, this
  // is 0 and the check in between is skipped.
  clock.pass(Math.max(0, 60_000 - passedMs - 1));
  await settled();
  if (passedMs < 60_000) expect(clipboard.text).toBe(text);
  clock.pass(1);
  await settled();
  expect(clipboard.text).toBe(left);
});

/** Out of reach, it reads as `unread`. */
function fakeClipboard(unread: string | null = null) {
  const clipboard: SecretClipboard & { text: string; isInReach: boolean; back?: () => void } = {
    text: '',
    isInReach: true,
    // Out of reach, a write changes nothing and gives false; clear goes the same way.
    write: async (text) => {
      if (clipboard.isInReach) clipboard.text = text;
      return clipboard.isInReach;
    },
    clear: () => clipboard.write(''),
    read: async () => (clipboard.isInReach ? clipboard.text : unread),
    // Only keeps the callback; the test runs it to play the user's return.
    onceBack: (run) => {
      clipboard.back = run;
    },
  };
  return clipboard;
}

test('the request that ends first is decided first; what is over, dismissed or nameless never shows', () => {
  const list = parsePending({
    pending: [
      { pairId: 'late', deviceId: 7, deviceName: 3, expiresAtMs: 300 },
      { pairId: 'soon', expiresAtMs: 200 },
      { pairId: 'over', expiresAtMs: 100 },
      { pairId: 'endless' },
      { pairId: '' },
    ],
  });
  // "late" is still first here although "soon" ends earlier, so the choice by time is made in
  // nextPending. A numeric device ID becomes text, a numeric name becomes empty.
  expect(list[0]).toMatchObject({ deviceId: '7', deviceName: '' });
  // At time 100 the request that expires at 100 is already over. The set holds the requests that
  // were dismissed, so "late" follows once "soon" is in it.
  expect(nextPending(list, new Set(), 100)?.pairId).toBe('soon');
  expect(nextPending(list, new Set(['soon']), 100)?.pairId).toBe('late');
  expect(nextPending(list, new Set(['soon', 'late']), 100)).toBeNull();
  expect(parsePending(null)).toEqual([]);
});

test('a device that began to pair anew is asked about once, for the code that it shows now', () => {
  const pending = [
    { pairId: 'first', deviceId: 'phone', expiresAtMs: 100 },
    { pairId: 'again', deviceId: 'phone', expiresAtMs: 200 },
    { pairId: 'nameless', expiresAtMs: 100 },
    { pairId: 'nameless too', expiresAtMs: 200 },
  ];
  const shown = lastOfEachDevice(parsePending({ pending })).map(({ pairId }) => pairId);
  // Of the two requests from "phone" the later one stays. Requests without a device ID can't be
  // told to be from one device, so both are kept.
  expect(shown).toEqual(['again', 'nameless', 'nameless too']);
});
