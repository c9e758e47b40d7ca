/*
 * Runs the effect runner against ports whose promises the test settles itself, while `shown`
 * collects in order what is published and handed over. Dispatching `page` directly fills the
 * window with rows 9 and 10, and a later `hint` makes it catch up. Awaiting a dispatch also waits
 * for the answers it needs, so those that fetch are started without `await`. A catch-up needs a
 * `settled()` before it reaches its port, since the runner awaits the gate even when there is no
 * pause.
 */
import { expect, test } from 'vitest';
import { CatchUpBackoffGate } from './catchUpBackoffGate';
import { requestsByHand, settled } from './requestsByHand.fixture';
import {
  type HydratedRows,
  type TranscriptEffectPorts,
  TranscriptEffectRunner,
} from './transcriptEffectRunner';
import type { TranscriptCatchUp, TranscriptSyncEvent, TranscriptWindowPage } from './transcriptSyncState';
import { answer, row } from './windowRows.fixture';

const page: TranscriptSyncEvent = { kind: 'page-response', generation: 0, isOpen: true, ...answer([9, 10]) };
const hint = (headSeq: number): TranscriptSyncEvent => ({ kind: 'dirty-hint', headSeq });

/** A runner whose ports and pauses wait for the test. */
function setUp() {
  const windows = requestsByHand<Parameters<TranscriptEffectPorts['fetchWindow']>, TranscriptWindowPage>();
  const catchUps = requestsByHand<Parameters<TranscriptEffectPorts['fetchCatchUp']>, TranscriptCatchUp>();
  const hydrations = requestsByHand<Parameters<TranscriptEffectPorts['hydrateEntries']>, HydratedRows>();
  const pauses = requestsByHand<[ms: number], void>();
  const shown: string[] = [];
  const runner = new TranscriptEffectRunner(
    {
      fetchWindow: windows.ask,
      fetchCatchUp: catchUps.ask,
      hydrateEntries: hydrations.ask,
      publishWindow: (sessionId, { mode, entries }) =>
        shown.push(`${sessionId} ${mode} ${entries.map(({ seq }) => seq)}`),
      onHydratedRows: (sessionId, rows) => shown.push(`${sessionId} full ${rows.map(({ id }) => id)}`),
    },
    new CatchUpBackoffGate(pauses.ask),
  );
  return { runner, windows, catchUps, hydrations, pauses, shown };
}

/**
 * A failure is not retried by itself, so each attempt takes its own hint. The second one follows
 * without a pause, which makes the third the first that has to wait.
 */
async function setUpWithTwoFailures() {
  const parts = setUp();
  await parts.runner.dispatch('a', page);
  for (const _ of [1, 2]) {
    const failing = parts.runner.dispatch('a', hint(12));
    await settled();
    parts.catchUps.next().fail();
    await failing;
  }
  return parts;
}

test('reading a state keeps none, and the first event decides about its mutability', async () => {
  const { runner } = setUp();
  expect(runner.state('a', 'sealed')).toMatchObject({ phase: 'closed', mutability: 'sealed' });
  expect(runner.state('a').mutability).toBe('active_tail');
  await runner.dispatch('a', { kind: 'open-viewport' }, 'sealed');
  // Mutability is used when the session is created, so `active_tail` changes nothing here.
  await runner.dispatch('a', { kind: 'pin-memory', pinned: false }, 'active_tail');
  expect(runner.state('a')).toMatchObject({ phase: 'sealed_cold', mutability: 'sealed' });
});

test('what an event publishes itself is out before the dispatch returns, and its catch-up follows', async () => {
  const { runner, catchUps, shown } = setUp();
  void runner.dispatch('a', hint(11));
  let isDone = false;
  // Not awaited, so that the next check sees what was published before the runner first gave way.
  // The promise covers the whole chain: the catch-up that brings 11 and the one for 12 that
  // follows from its answer.
  const handled = runner.dispatch('a', page).then(() => {
    isDone = true;
  });
  expect(shown).toEqual(['a replace 9,10']);

  await settled();
  catchUps.next().answer(answer([11], { hasMoreNewer: true, headSeq: 12 }));
  await settled();
  expect(isDone).toBe(false);
  catchUps.next().answer(answer([12]));
  await handled;
  expect(shown).toEqual(['a replace 9,10', 'a append 11', 'a append 12']);
});

test('events go on while a fetch is waiting', async () => {
  const { runner, catchUps, shown } = setUp();
  await runner.dispatch('a', page);
  void runner.dispatch('a', hint(12));
  // This await and the next would hang if events queued behind the pending fetch. Row 11 arrives
  // live in the meantime, so the later answer of 11 and 12 appends just 12.
  await runner.dispatch('a', { kind: 'live-append', ledgerEpoch: 1, entry: row(11), prevSeq: 10 });
  await runner.dispatch('a', hint(12));
  expect(catchUps.waiting).toHaveLength(1);
  catchUps.next().answer(answer([11, 12]));
  await settled();
  expect(shown).toEqual(['a replace 9,10', 'a append 11', 'a append 12']);
  expect(catchUps.waiting).toHaveLength(0);
});

test('catch-ups that fail or stay empty wait longer and longer, until one brings something', async () => {
  const { runner, catchUps, pauses } = setUp();
  await runner.dispatch('a', page);
  void runner.dispatch('a', hint(12));
  // No entries while more is said to exist is recorded as unproductive; an empty answer without
  // `hasMoreNewer` would count as productive.
  const stillMore = answer([], { hasMoreNewer: true, headSeq: 12 });
  // The pauses after zero to three unproductive answers; the fourth leads to the 8000 checked
  // below. One dispatch goes through them all, as each such answer causes the next fetch.
  for (const pauseMs of [0, 0, 2000, 4000]) {
    await settled();
    if (pauseMs > 0) {
      const pause = pauses.next();
      expect(pause.args).toEqual([pauseMs]);
      expect(catchUps.waiting).toHaveLength(0);
      pause.answer();
      await settled();
    }
    catchUps.next().answer(stillMore);
  }
  await settled();
  expect(pauses.next().args).toEqual([8000]);
});

test('failed catch-ups slow down the next one, until one succeeds', async () => {
  const { runner, catchUps, pauses } = await setUpWithTwoFailures();
  void runner.dispatch('a', hint(12));
  const pause = pauses.next();
  expect(pause.args).toEqual([2000]);
  pause.answer();
  await settled();
  catchUps.next().answer(answer([11, 12]));
  await settled();
  void runner.dispatch('a', hint(13));
  // No `settled()` is needed: the gate asks for a pause synchronously, as the `next()` right after
  // the earlier dispatch shows.
  expect(pauses.waiting).toHaveLength(0);
});

test('a window that could not be fetched can be requested again', async () => {
  const { runner, windows, shown } = setUp();
  const opening = runner.dispatch('a', { kind: 'open-viewport' });
  windows.next().fail();
  await opening;
  // The runner turns the failure into an event instead of rejecting, so the await above returns,
  // and no page is left in flight.
  expect(runner.state('a')).toMatchObject({ phase: 'opening', pageInFlightGen: null });
  void runner.dispatch('a', { kind: 'open-viewport' });
  windows.next().answer(answer([1]));
  await settled();
  expect(shown).toEqual(['a replace 1']);
});

test('full rows are handed over unless they belong to another epoch', async () => {
  const { runner, hydrations, shown } = setUp();
  await runner.dispatch('a', page);
  // The mismatch comes first, which also shows that r9 can be requested again after it: without a
  // second request, `next()` would throw.
  for (const epochMismatch of [true, false]) {
    const expanding = runner.dispatch('a', { kind: 'expand-hydrate', entryIds: ['r9'] });
    hydrations.next().answer({ ledgerEpoch: 1, hydratedRows: [row(9)], epochMismatch });
    await expanding;
  }
  expect(shown).toEqual(['a replace 9,10', 'a full r9']);
  expect(runner.state('a').hydratedIds).toEqual(['r9']);
});

test.each(['answered', 'failed'])('a session that was forgotten ignores what is then %s', async (end) => {
  const { runner, windows, catchUps, hydrations, shown } = setUp();
  const start = async () => {
    await runner.dispatch('a', page);
    void runner.dispatch('a', { kind: 'expand-hydrate', entryIds: ['r9'] });
    void runner.dispatch('a', hint(12));
    // The catch-up has to get past the gate here, or forgetting would stop it before it is sent.
    await settled();
  };
  await start();
  void runner.dispatch('b', { kind: 'open-viewport' });
  runner.forget('a');
  runner.forget('b');
  // The next life begins with the same generation as the last one.
  await runner.dispatch('a', page);
  const state = runner.state('a');
  // Emptied in place, because the ports push into this same array.
  shown.length = 0;

  if (end === 'answered') {
    windows.next().answer(answer([1]));
    catchUps.next().answer(answer([11, 12]));
    hydrations.next().answer({ ledgerEpoch: 1, hydratedRows: [row(9)], epochMismatch: false });
  } else {
    windows.next().fail();
    catchUps.next().fail();
    hydrations.next().fail();
  }
  await settled();
  expect(shown).toEqual([]);
  // The runner compares session objects, not generations, so late answers neither change the new
  // life of "a" nor bring "b" back.
  expect(runner.state('a')).toBe(state);
  expect(runner.state('b').phase).toBe('closed');
});

test('forgetting a session ends its pauses, and the request behind one is never sent', async () => {
  const { runner, catchUps, pauses } = await setUpWithTwoFailures();
  void runner.dispatch('a', hint(12));
  runner.forget('a');
  // Forgetting leaves the pause in the fixture's list. Once it ends, the runner checks again
  // whether the session is forgotten, and returns before it calls the port.
  pauses.next().answer();
  await settled();
  expect(catchUps.waiting).toHaveLength(0);

  await runner.dispatch('a', page);
  void runner.dispatch('a', hint(12));
  await settled();
  // The two failures are forgotten as well, so the first catch-up of the new life goes out at
  // once.
  expect(pauses.waiting).toHaveLength(0);
  expect(catchUps.waiting).toHaveLength(1);
});
