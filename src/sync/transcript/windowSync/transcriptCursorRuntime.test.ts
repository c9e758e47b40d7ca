/*
 * Drives the cursor runtime through its public methods while pulls and pauses are held until the
 * test ends them, so that no real time passes. The usual path is to give a session a position with
 * `pageLoaded`, to make a pull due with `hint` or `catchUp`, and to answer it through `deltas` or
 * `pages`. A pull is requested synchronously, but its answer is handled in later microtasks, hence
 * the `settled()` before its consequences are checked.
 */
import { expect, test } from 'vitest';
import { requestsByHand, settled } from './requestsByHand.fixture';
import { cursorCanContinue, EMPTY_CURSOR } from './transcriptCursor';
import { TranscriptCursorRuntime } from './transcriptCursorRuntime';

/** Cursors whose pulls and pauses wait for the test. Session "old" has a machine without cursors. */
function setUp() {
  const open = new Set(['a', 'old']);
  const deltas = requestsByHand<[id: string, afterSeq: number], { rev: number | null; reset: boolean }>();
  const pages = requestsByHand<[id: string], { rev: number | null }>();
  const pauses: { run: () => void; delayMs: number }[] = [];
  const cursors = new TranscriptCursorRuntime(
    {
      pullDelta: deltas.ask,
      pullPage: pages.ask,
      isOpen: (id) => open.has(id),
      supported: (id) => id !== 'old',
    },
    (run, delayMs) => {
      const pause = { run, delayMs };
      pauses.push(pause);
      // Cancelling takes the pause off the list. The runtime drops this function once a pause has
      // run, so `indexOf` finds the pause whenever it is called.
      return () => pauses.splice(pauses.indexOf(pause), 1);
    },
  );
  // The pause leaves the list before it runs, since running it can start a pull at once. Returns
  // undefined if none is waiting.
  const endPause = () => {
    const pause = pauses.shift();
    pause?.run();
    return pause?.delayMs;
  };
  const failPull = async () => {
    deltas.next().fail();
    await settled();
  };
  return { cursors, open, deltas, pages, pauses, endPause, failPull };
}

test('a session without a position pulls a page once somebody looks at it, and then rests', async () => {
  const { cursors, open, deltas, pages } = setUp();
  open.clear();
  cursors.hint('a', 7);
  // NaN must not reach the reducer: `Math.max(7, NaN)` is NaN, which is not greater than any
  // cursor, so the page would no longer be due.
  cursors.hint('a', Number.NaN);
  expect(pages.waiting).toHaveLength(0);

  open.add('a');
  cursors.visibility('a');
  cursors.pageLoaded('a', 7);
  pages.next().answer({ rev: 7 });
  await settled();
  expect(cursors.state('a')).toMatchObject({ cursor: 7, knownRev: 7, inflight: false });
  expect([...pages.waiting, ...deltas.waiting]).toEqual([]);
});

test('a machine without cursors is left to the reloads', () => {
  const { cursors, pages } = setUp();
  cursors.hint('old', 7);
  expect(cursors.catchUp('old')).toBe(false);
  expect(cursors.state('old')).toBe(EMPTY_CURSOR);
  expect(pages.waiting).toHaveLength(0);
});

test('requests during a pull are served by one more pull', async () => {
  const { cursors, deltas } = setUp();
  cursors.pageLoaded('a', 7);
  expect(cursors.catchUp('a')).toBe(true);
  // The running pull has cleared `verify`, so this sets it anew. The answer 9 already covers the
  // hint of 8, and `verify` alone causes the second pull.
  cursors.catchUp('a');
  cursors.hint('a', 8);
  expect(deltas.waiting).toHaveLength(1);
  deltas.next().answer({ rev: 9, reset: false });
  await settled();
  const second = deltas.next();
  expect(second.args).toEqual(['a', 9]);
  second.answer({ rev: null, reset: false });
  await settled();
  expect(deltas.waiting).toHaveLength(0);
});

test('failed pulls wait longer and longer, and nothing but a new connection shortens that', async () => {
  const { cursors, deltas, pauses, endPause, failPull } = setUp();
  cursors.pageLoaded('a', 7);
  cursors.catchUp('a');
  // The delay is 2000 * 2 ** (failures - 1), so the fifth failure would give 32000 and is capped
  // at 30000. Ending a pause starts the pull that the next round fails.
  for (const delayMs of [2000, 4000, 8000, 16_000, 30_000, 30_000]) {
    await failPull();
    cursors.hint('a', 8);
    cursors.catchUp('a');
    expect(deltas.waiting).toHaveLength(0);
    expect(endPause()).toBe(delayMs);
  }
  await failPull();
  // Besides cancelling the pause, this sets the failure count to 0, so the next failure waits 2000
  // again.
  cursors.transportRecovered();
  expect(pauses).toEqual([]);
  await failPull();
  expect(endPause()).toBe(2000);
});

test('pulls that bring nothing although there is more wait too, until one brings something', async () => {
  const { cursors, deltas, endPause } = setUp();
  cursors.pageLoaded('a', 7);
  cursors.hint('a', 9);
  const pulled = async (rev: number | null) => {
    deltas.next().answer({ rev, reset: false });
    await settled();
  };
  // The first fruitless answer is followed at once, the second after 2000. A revision of 7 is
  // fruitless too, because only a cursor beyond the best one so far is progress.
  await pulled(null);
  await pulled(7);
  expect(endPause()).toBe(2000);
  await pulled(7);
  expect(endPause()).toBe(4000);
  await pulled(8);
  expect(deltas.waiting).toHaveLength(1);
});

test('after a reset a page is pulled, and the higher revisions of the old ledger are forgotten', async () => {
  const { cursors, deltas, pages, endPause } = setUp();
  cursors.pageLoaded('a', 50);
  cursors.catchUp('a');
  // The reset replaces the known revision 50 by 5 instead of keeping the higher one. Otherwise a
  // cursor of 5 would stay behind 50 and pulls would go on.
  deltas.next().answer({ rev: 5, reset: true });
  await settled();
  pages.next().fail();
  await settled();
  expect(endPause()).toBe(2000);
  cursors.pageLoaded('a', 5);
  pages.next().answer({ rev: 5 });
  await settled();
  expect(cursors.state('a')).toMatchObject({ cursor: 5, knownRev: 5 });
  expect([...pages.waiting, ...deltas.waiting]).toEqual([]);
});

test('a session that was reset while nobody looked pulls its page when it is opened', async () => {
  const { cursors, open, deltas, pages } = setUp();
  cursors.pageLoaded('a', 50);
  cursors.catchUp('a');
  open.clear();
  // With a null revision `knownRev` becomes 0, which is not ahead of an empty cursor, so `verify`
  // alone keeps the page due until the session is open.
  deltas.next().answer({ rev: null, reset: true });
  await settled();
  expect(pages.waiting).toHaveLength(0);
  open.add('a');
  cursors.visibility('a');
  expect(pages.waiting).toHaveLength(1);
});

test('a forgotten session has no position and pulls nothing, whatever its last pull brings', async () => {
  const { cursors, deltas, pauses, failPull } = setUp();
  cursors.pageLoaded('a', 7);
  cursors.catchUp('a');
  await failPull();
  cursors.forget('a');
  expect(pauses).toEqual([]);

  // The pull is already sent when the session is forgotten. Either outcome is dropped because the
  // map no longer holds the session object that started it.
  for (const end of ['answer', 'fail'] as const) {
    cursors.pageLoaded('a', 7);
    cursors.catchUp('a');
    cursors.forget('a');
    const late = deltas.next();
    if (end === 'answer') late.answer({ rev: 9, reset: false });
    else late.fail();
    await settled();
    expect(cursors.state('a')).toBe(EMPTY_CURSOR);
    expect([...deltas.waiting, ...pauses]).toEqual([]);
  }
});

const tail = { isLoaded: true, relayError: null, isCachePlaceholder: false, hasNewerMessages: false };

// Rows without `continues` expect false in both modes, and each of them differs from the first row
// in one condition.
test.each([
  { resident: 'a loaded transcript', messages: tail, cursor: 7, continues: { open: true, reconcile: true } },
  { resident: 'no position', messages: tail, cursor: null },
  { resident: 'nothing', messages: undefined, cursor: 7 },
  { resident: 'a transcript being loaded', messages: { ...tail, isLoaded: false }, cursor: 7 },
  { resident: 'a failed load', messages: { ...tail, relayError: 'load_failed' }, cursor: 7 },
  { resident: 'a cached page', messages: { ...tail, isCachePlaceholder: true }, cursor: 7 },
  {
    resident: 'a window that ends before the newest message',
    messages: { ...tail, hasNewerMessages: true },
    cursor: 7,
    continues: { open: false, reconcile: true },
  },
])('whether a cursor continues $resident', ({ messages, cursor, continues }) => {
  const can = (mode: 'open' | 'reconcile') => cursorCanContinue(messages, cursor, mode);
  expect({ open: can('open'), reconcile: can('reconcile') }).toEqual(
    continues ?? { open: false, reconcile: false },
  );
});
