/*
 * Drives the transcript window's state machine with hand-made events and checks which state and
 * which effects come out. Small builders make the events with defaults that fit a state of
 * generation 0, and a helper folds a series of events into one result whose effects are shortened
 * to strings. Most cases start from a shared state that already shows entries 8, 9 and 10, so the
 * numbers in the expectations follow from that window. No fetch really runs: a test plays the
 * other side by passing in the response or failure itself, and its generation has to match the
 * state's unless a mismatch is the point.
 */
import { expect, test } from 'vitest';
import { stepTranscriptSyncMachine } from './transcriptSyncMachine';
import {
  createInitialTranscriptSyncState,
  type TranscriptSyncEvent,
  type TranscriptSyncEventOf,
  type TranscriptSyncState,
} from './transcriptSyncState';
import { answer, row } from './windowRows.fixture';

type Page = TranscriptSyncEventOf<'page-response'>;

/**
 * The defaults describe an answer to an opening fetch of generation 0. A test that has sent
 * `open-viewport` must pass the raised generation, or the page is dropped.
 */
function page(seqs: number[], change: Partial<Page> = {}): Page {
  return { kind: 'page-response', generation: 0, isOpen: true, ...answer(seqs), ...change };
}

function caughtUp(
  seqs: number[],
  change: Partial<TranscriptSyncEventOf<'catch-up-response'>> = {},
): TranscriptSyncEvent {
  return { kind: 'catch-up-response', generation: 0, ...answer(seqs), ...change };
}

const append = (seq: number, prevSeq: number, ledgerEpoch = 1): TranscriptSyncEvent => ({
  kind: 'live-append',
  ledgerEpoch,
  entry: row(seq),
  prevSeq,
});
const hint = (headSeq: number): TranscriptSyncEvent => ({ kind: 'dirty-hint', headSeq });
const loadOlder: TranscriptSyncEvent = { kind: 'scroll-load-older' };
const open: TranscriptSyncEvent = { kind: 'open-viewport' };

/** What the events led to: the last state, the effects of the last event, and the window. */
function after(state: TranscriptSyncState, ...events: TranscriptSyncEvent[]) {
  // Pinning to the value already held changes nothing and has no effects, so this gives the loop a
  // starting step, and a call without events returns the very state it was given.
  let step = stepTranscriptSyncMachine(state, { kind: 'pin-memory', pinned: state.pinned });
  for (const event of events) step = stepTranscriptSyncMachine(step.nextState, event);
  const effects = step.effects.map((effect) => {
    // An array in a template string is joined with commas, so entries 6 and 7 read "prepend 6,7"
    // and an empty list leaves "prepend " with its trailing space.
    if (effect.kind === 'publish-window') return `${effect.mode} ${effect.entries.map(({ seq }) => seq)}`;
    if (effect.kind === 'fetch-catch-up') return `catch up after ${effect.afterSeq}`;
    if (effect.kind === 'set-live-subscription') return `subscribed ${effect.subscribed}`;
    if (effect.kind === 'hydrate-entries') return `hydrate ${effect.entryIds}`;
    // Only `fetch-window` is left here. An opening fetch has no `beforeSeq` worth showing, because
    // it is null.
    return effect.isOpen ? 'open' : `before ${effect.beforeSeq}`;
  });
  return { state: step.nextState, effects, window: [...step.nextState.windowSeqs] };
}

const fresh = createInitialTranscriptSyncState();
const sealed = createInitialTranscriptSyncState('sealed');
/**
 * The older cursor equals the lowest entry, 8, which is what lets an older page join later. No
 * viewport was opened, so the generation is still 0 and nothing is subscribed.
 */
const painted = after(fresh, page([8, 9, 10], { nextBeforeSeq: 8 })).state;

test('a first page opens the window, without its heavy entries', () => {
  // The entries come newest first and 9 is heavy, so the expected window checks both the sorting
  // and the filter. A skeleton stays in.
  const entries = [row(10), row(9, { payloadMode: 'full_heavy' }), row(8, { payloadMode: 'skeleton' })];
  const { nextState, effects } = stepTranscriptSyncMachine(
    fresh,
    page([], { entries, nextBeforeSeq: 8, headSeq: 10 }),
  );
  expect([...nextState.windowSeqs]).toEqual([8, 10]);
  expect(nextState).toMatchObject({
    phase: 'first_painted',
    ledgerEpoch: 1,
    verifiedHeadSeq: 10,
    openRtts: 1,
  });
  // There is no catch-up for the dropped entry 9: the window's tail and the verified head are both
  // 10, so nothing newer is known.
  expect(effects).toEqual([
    {
      kind: 'publish-window',
      mode: 'replace',
      entries: [entries[2], entries[0]],
      ledgerEpoch: 1,
      nextBeforeSeq: 8,
      hasOlder: true,
      hasNewer: false,
      headSeq: 10,
    },
  ]);
});

// Each row is an event that has to be ignored in its state. Where a fetch is in flight its
// generation is 0, so the failure of generation 1 must leave it running. The repeated entry 10
// names 9 as its predecessor, which isn't the tail, yet it asks for no catch-up since head 10 is
// already reached.
test.each<[string, TranscriptSyncState, TranscriptSyncEvent]>([
  ['a page of another generation', painted, page([1], { generation: 1 })],
  ['a page of an older epoch', painted, page([1], { ledgerEpoch: 0 })],
  ['a failure of another fetch', after(painted, loadOlder).state, { kind: 'page-failed', generation: 1 }],
  ['a second older page at a time', after(painted, loadOlder).state, loadOlder],
  ['an older page of a whole transcript', after(fresh, page([1, 2])).state, loadOlder],
  ['a hint of a known head', painted, hint(10)],
  ['a repeated entry', painted, append(10, 9)],
  ['an entry of an older epoch', painted, append(11, 10, 0)],
  ['an entry before the first page', fresh, append(1, 0)],
  ['an entry of a sealed transcript', after(sealed, page([1])).state, append(2, 1)],
  ['a hint for a sealed transcript', sealed, hint(12)],
  ['a reconnect before the first page', fresh, { kind: 'reconnect-or-foreground' }],
  ['an expansion before the first page', fresh, { kind: 'expand-hydrate', entryIds: ['r1'] }],
  ['an eviction down to nothing', painted, { kind: 'evict-oldest', windowCap: 0 }],
  ['a second closing', fresh, { kind: 'close-viewport' }],
])('%s changes nothing', (_, state, event) => {
  const step = stepTranscriptSyncMachine(state, event);
  // Identity is checked, not equality: a caller may compare references to learn whether anything
  // changed.
  expect(step.nextState).toBe(state);
  expect(step.effects).toEqual([]);
});

test('an older page joins the window only where it ends', () => {
  const requested = after(painted, loadOlder);
  expect(requested.effects).toEqual(['before 8']);

  // The page overlaps the window at 8, and that entry must be neither published nor listed twice.
  const older = page([6, 7, 8], { isOpen: false, beforeSeq: 8, nextBeforeSeq: 6, headSeq: 10 });
  const joined = after(requested.state, older);
  expect(joined).toMatchObject({ effects: ['prepend 6,7'], window: [6, 7, 8, 9, 10] });
  expect(joined.state).toMatchObject({ nextBeforeSeq: 6, pageInFlightGen: null });

  // The same page once more, and with it word of a newer entry.
  const late = after(joined.state, { ...older, headSeq: 11 });
  // The page was requested before 8, but the window now begins at 6, so its entries are ignored.
  // Its head 11 still counts and leads to the catch-up.
  expect(late).toMatchObject({ effects: ['catch up after 10'], window: joined.window });

  // An empty page is published all the same, because it carries the news that nothing older is
  // left.
  const nothingOlder = after(requested.state, page([], { isOpen: false, headSeq: 10 }));
  expect(nothingOlder.effects).toEqual(['prepend ']);
  expect(nothingOlder.state.nextBeforeSeq).toBeNull();
});

test('an appended entry that continues the window is shown, and a gap is caught up', () => {
  // Numbers needn't be consecutive. Entry 12 continues the window because its predecessor is the
  // tail, 10.
  expect(after(painted, append(12, 10))).toMatchObject({ effects: ['append 12'], window: [8, 9, 10, 12] });
  expect(after(painted, append(12, 11))).toMatchObject({
    effects: ['catch up after 10'],
    window: [8, 9, 10],
  });
  // Entry 3 is below the known head 10, so only its newer epoch makes the catch-up due.
  expect(after(painted, append(3, 2, 2)).effects).toEqual(['catch up after 10']);
  // The states that grow from one state don't see each other's entries.
  expect([...painted.windowSeqs]).toEqual([8, 9, 10]);
});

test('one catch-up runs at a time, and what was announced meanwhile is requested after it', () => {
  const requested = after(painted, hint(12));
  expect(requested.effects).toEqual(['catch up after 10']);
  // The running catch-up was requested when head 12 was known. Hint 13 is merely remembered, and
  // since 13 differs from 12 the complete answer that follows doesn't settle the head.
  const informed = after(requested.state, hint(13));
  expect(informed.effects).toEqual([]);
  const next = after(informed.state, caughtUp([11, 12]));
  expect(next.effects).toEqual(['append 11,12', 'catch up after 12']);
  expect(after(next.state, caughtUp([13])).effects).toEqual(['append 13']);
});

test('an entry that arrives live while a catch-up brings it too is there once', () => {
  // The live entry is appended while the catch-up is in flight, so the tail is 11 when the answer
  // comes and only 12 is newer.
  const { state } = after(painted, hint(12), append(11, 10));
  expect(after(state, caughtUp([11, 12]))).toMatchObject({
    effects: ['append 12'],
    window: [8, 9, 10, 11, 12],
  });
});

test('a catch-up goes on slice by slice, and after a failure when something happens', () => {
  const { state } = after(painted, { kind: 'reconnect-or-foreground' });
  // The slice reaches 12 of 14 and says there is more, so the next request starts after 12.
  const sliced = after(state, caughtUp([11, 12], { hasMoreNewer: true, headSeq: 14 }));
  expect(sliced.effects).toEqual(['append 11,12', 'catch up after 12']);

  const failed = after(sliced.state, { kind: 'catch-up-failed', generation: 0 });
  expect(failed.effects).toEqual([]);
  // The hint doesn't raise the head, and 14 already counts as verified. The catch-up is due only
  // because the failure left its pending mark.
  expect(after(failed.state, hint(1)).effects).toEqual(['catch up after 12']);
});

test('a catch-up that finds another epoch replaces the window, and earlier fetches with it', () => {
  const { state } = after(
    painted,
    hint(50),
    { kind: 'expand-hydrate', entryIds: ['r8', 'r9'] },
    {
      kind: 'hydrate-response',
      ledgerEpoch: 1,
      requestedIds: ['r8', 'r9'],
      hydratedIds: ['r8', 'r9'],
      epochMismatch: false,
    },
  );
  // Both an older page and a catch-up of generation 0 are in flight when the reset arrives. Head
  // 50 belonged to the old epoch and must give way to 8, and r9 is no longer hydrated because the
  // new window lacks it.
  const reset = after(state, loadOlder, caughtUp([3, 8], { ledgerEpoch: 2, epochReset: true }));
  expect(reset).toMatchObject({ effects: ['replace 3,8'], window: [3, 8] });
  expect(reset.state).toMatchObject({
    generation: 1,
    knownHeadSeq: 8,
    pageInFlightGen: null,
    hydratedIds: ['r8'],
  });
  // This page still carries generation 0, while the reset raised the state to 1.
  expect(after(reset.state, page([5, 6, 7], { isOpen: false })).state).toBe(reset.state);
});

// The number is how many catch-ups it takes to forget the old head 10. A reset drops it at once.
// Without one, or with a late hint, 10 is above the new head 2 and costs a single request, whose
// answer settles it.
test.each<[string, TranscriptSyncEvent[], number]>([
  ['a page that resets the epoch', [page([1, 2], { ledgerEpoch: 2, epochReset: true })], 0],
  ['a newest page of the next epoch', [page([1, 2], { ledgerEpoch: 2 })], 1],
  [
    'a hint that was sent before the rewrite',
    [page([1, 2], { ledgerEpoch: 2, epochReset: true }), hint(10)],
    1,
  ],
])(
  'the old head of a transcript that became shorter is not requested for ever: %s',
  (_, events, requests) => {
    let { state } = after(painted, ...events);
    let requested = 0;
    // The limit of five turns a request loop that never ends into a failed expectation instead of
    // a hanging test.
    while (state.catchUpInFlightGen !== null && requested < 5) {
      requested++;
      const nothingNewer = { generation: state.generation, ledgerEpoch: 2, headSeq: 2 };
      state = after(state, caughtUp([], nothingNewer)).state;
    }
    expect(requested).toBe(requests);
    expect(state.knownHeadSeq).toBe(2);
  },
);

test('a head that is announced while the newest page is on its way is caught up', () => {
  // While the phase is `opening` the hint can't start a catch-up, but head 12 is kept and compared
  // with the page's tail, 10, when that arrives.
  const opening = after(fresh, open, hint(12));
  expect(opening.effects).toEqual([]);
  expect(after(opening.state, page([9, 10], { generation: 1 })).effects).toEqual([
    'replace 9,10',
    'catch up after 10',
  ]);
});

test('a viewport subscribes while it is open, and each opening supersedes the one before', () => {
  const opened = after(fresh, open);
  expect(opened.effects).toEqual(['subscribed true', 'open']);
  // The second opening raises the generation to 2 and is already subscribed, so the page of
  // generation 1 that follows is dropped.
  const again = after(opened.state, open);
  expect(again.effects).toEqual(['open']);
  expect(after(again.state, page([1], { generation: 1 })).state).toBe(again.state);

  const failed = after(again.state, { kind: 'page-failed', generation: 2 });
  expect(failed.state).toMatchObject({ phase: 'opening', pageInFlightGen: null });

  const closed = after(again.state, { kind: 'close-viewport' });
  expect(closed.effects).toEqual(['subscribed false']);
  // Closing keeps the generation, so the page that was under way is still accepted and paints the
  // window.
  expect(after(closed.state, page([1], { generation: 2 })).state.phase).toBe('first_painted');
});

test('a sealed transcript is neither followed nor fetched until somebody scrolls', () => {
  const cold = after(sealed, open);
  expect(cold).toMatchObject({ effects: [], state: { phase: 'sealed_cold', pinned: true } });
  // Scrolling a cold sealed transcript fetches the newest window, since there is no entry yet to
  // page back from.
  expect(after(cold.state, loadOlder)).toMatchObject({ effects: ['open'], state: { generation: 1 } });

  const { state } = after(fresh, open, page([1], { generation: 1 }), hint(2));
  const closed = after(state, { kind: 'set-mutability', mutability: 'sealed' });
  expect(closed).toMatchObject({ effects: ['subscribed false'], state: { catchUpInFlightGen: null } });
  // Becoming active again doesn't subscribe by itself. That takes another opening.
  expect(after(closed.state, { kind: 'set-mutability', mutability: 'active_tail' }).effects).toEqual([]);
});

test('each expanded entry is requested once, and again after a failure', () => {
  const expand = (...entryIds: string[]): TranscriptSyncEvent => ({ kind: 'expand-hydrate', entryIds });
  const arrived = (ledgerEpoch: number, ...ids: string[]): TranscriptSyncEvent => ({
    kind: 'hydrate-response',
    ledgerEpoch,
    requestedIds: ids,
    hydratedIds: ids,
    epochMismatch: false,
  });
  const { state } = after(painted, expand('b'), arrived(1, 'b'));
  // From these four ids only a is requested: its repetition and the empty id are dropped, and b
  // has arrived before.
  const requested = after(state, expand('a', 'a', '', 'b'));
  expect(requested.effects).toEqual(['hydrate a']);
  expect(requested.state.expandedIds).toEqual(['b', 'a']);
  expect(after(requested.state, expand('a')).state).toBe(requested.state);

  // A response from another epoch counts as lost, just like a failure: both free the id without
  // marking it as hydrated.
  for (const lost of [arrived(2, 'a'), { kind: 'hydrate-failed', requestedIds: ['a'] } as const]) {
    expect(after(requested.state, lost, expand('a')).effects).toEqual(['hydrate a']);
  }
});

test('eviction keeps the newest entries, and older pages join there', () => {
  const { state, window } = after(painted, append(11, 10), { kind: 'evict-oldest', windowCap: 3 });
  expect(window).toEqual([9, 10, 11]);
  // Entry 8 was evicted and can be fetched again, because the cursor moved to 9 with the window's
  // lower end.
  expect(after(state, loadOlder).effects).toEqual(['before 9']);
});
