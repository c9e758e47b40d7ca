/** The rules by which a session's transcript window is opened, grows at both ends and stays current. */
import { shallow } from 'zustand/shallow';
import { SeqList } from './seqList';
import {
  DEFAULT_FIRST_PAINT_TARGET_UNITS,
  DEFAULT_TRANSCRIPT_BYTE_BUDGET,
  type TranscriptMutability,
  type TranscriptSyncEffect,
  type TranscriptSyncEffectOf,
  type TranscriptSyncEvent,
  type TranscriptSyncEventOf,
  type TranscriptSyncState,
  type TranscriptWindowEntry,
  type TranscriptWindowSize,
} from './transcriptSyncState';

/**
 * Effects are only described here. The caller has to carry them out and pass the results back as
 * events.
 */
export type TranscriptSyncStep = {
  /** The same object as before if nothing has changed. */
  nextState: TranscriptSyncState;
  /** To be carried out in this order. */
  effects: readonly TranscriptSyncEffect[];
};

/**
 * The single entry point. It depends on nothing but its arguments, so a state can be stepped
 * several times without the results influencing each other.
 */
export function stepTranscriptSyncMachine(
  state: TranscriptSyncState,
  event: TranscriptSyncEvent,
): TranscriptSyncStep {
  const step = transition(state, event);
  // The transition copies the state freely, and this comparison field by field turns an unchanged
  // copy back into the original object. It works only while the helpers return the same array or
  // list when its content is unchanged. Effects are kept even if the state is the same.
  return shallow(state, step.nextState) ? { ...step, nextState: state } : step;
}

function transition(state: TranscriptSyncState, event: TranscriptSyncEvent): TranscriptSyncStep {
  switch (event.kind) {
    case 'set-mutability':
      return setMutability(state, event.mutability);
    case 'pin-memory':
      return to({ ...state, pinned: event.pinned });
    case 'open-viewport':
      return openViewport(state, event);
    case 'close-viewport':
      return closeViewport(state);
    case 'scroll-load-older':
      return loadOlder(state, event);
    case 'page-response':
      return takePage(state, event);
    case 'page-failed':
      // The phase stays `opening` after a failed open fetch, and nothing is retried here. A
      // failure of an earlier generation must not free the slot of the current fetch.
      return to(state.pageInFlightGen === event.generation ? { ...state, ...NO_PAGE_IN_FLIGHT } : state);
    case 'dirty-hint':
      return state.mutability === 'sealed' ? to(state) : catchUpIfDue(raiseKnownHead(state, event.headSeq));
    case 'reconnect-or-foreground':
      return followsTail(state) ? catchUpIfDue({ ...state, catchUpPendingVerify: true }) : to(state);
    case 'live-append':
      return takeLiveAppend(state, event);
    case 'catch-up-response':
      return takeCatchUp(state, event);
    case 'catch-up-failed':
      // No retry is sent at once, which would repeat a failing request without pause. The pending
      // mark makes the next event that checks for a catch-up send it.
      return to(
        state.catchUpInFlightGen === event.generation
          ? { ...state, catchUpInFlightGen: null, catchUpPendingVerify: true }
          : state,
      );
    case 'expand-hydrate':
      return expand(state, event.entryIds);
    case 'hydrate-response':
      return to(takeHydrated(state, event));
    case 'hydrate-failed':
      return to({ ...state, hydratingIds: withoutIds(state.hydratingIds, event.requestedIds) });
    case 'evict-oldest':
      return to(evictOldest(state, event.windowCap));
  }
}

/**
 * The two fields change together: the flag has a meaning only while a page is in flight.
 */
const NO_PAGE_IN_FLIGHT = { pageInFlightGen: null, pageInFlightIsOpen: false } as const;
const NO_CATCH_UP = { catchUpInFlightGen: null, catchUpPendingVerify: false } as const;

function to(nextState: TranscriptSyncState, effects: TranscriptSyncEffect[] = []): TranscriptSyncStep {
  return { nextState, effects };
}

/**
 * Takes the state from before the change, since the new one already says that it isn't subscribed.
 */
function endSubscription({ liveSubscribed }: TranscriptSyncState): TranscriptSyncEffect[] {
  return liveSubscribed ? [{ kind: 'set-live-subscription', subscribed: false }] : [];
}

function setMutability(state: TranscriptSyncState, mutability: TranscriptMutability): TranscriptSyncStep {
  if (mutability === state.mutability || mutability === 'active_tail') return to({ ...state, mutability });
  // A catch-up is abandoned because a sealed transcript has no newer entries to wait for. A page
  // in flight is left alone, and its answer is still taken.
  return to({ ...state, ...NO_CATCH_UP, mutability, liveSubscribed: false }, endSubscription(state));
}

function openViewport(state: TranscriptSyncState, size: TranscriptWindowSize): TranscriptSyncStep {
  if (state.mutability === 'sealed') {
    // A painted window stays usable, so scrolling goes on from it. Any other phase becomes cold,
    // and the first scroll then fetches.
    const phase = state.phase === 'first_painted' ? 'first_painted' : 'sealed_cold';
    return to({ ...state, phase, pinned: true, liveSubscribed: false }, endSubscription(state));
  }
  // The catch-up is cleared because it belongs to the old generation. Left in place, it would keep
  // a new one from starting after the page arrives.
  const opening = fetchNewest({ ...state, ...NO_CATCH_UP, pinned: true, liveSubscribed: true }, size);
  return state.liveSubscribed
    ? opening
    : { ...opening, effects: [{ kind: 'set-live-subscription', subscribed: true }, ...opening.effects] };
}

/**
 * Neither the window nor the generation is reset, so a page still under way is accepted later and
 * sets the phase back to `first_painted`.
 */
function closeViewport(state: TranscriptSyncState): TranscriptSyncStep {
  const closed: TranscriptSyncState = { ...state, phase: 'closed', pinned: false, liveSubscribed: false };
  return to({ ...closed, ...NO_PAGE_IN_FLIGHT, ...NO_CATCH_UP }, endSubscription(state));
}

function loadOlder(state: TranscriptSyncState, size: TranscriptWindowSize): TranscriptSyncStep {
  // One page at a time, whether it is an opening or an older one. A second request would start
  // from the same lower end.
  if (state.pageInFlightGen !== null) return to(state);
  if (state.phase === 'sealed_cold') return fetchNewest(state, size);
  if (state.phase !== 'first_painted' || state.nextBeforeSeq === null || state.windowSeqs.length === 0) {
    return to(state);
  }
  // The generation isn't raised, because the page extends the current window. A later opening or
  // epoch reset raises it and so invalidates this fetch.
  return to({ ...state, pageInFlightGen: state.generation, pageInFlightIsOpen: false }, [
    fetchWindow(state.generation, size, {
      expectedEpoch: state.ledgerEpoch,
      beforeSeq: state.windowSeqs.lowest,
      isOpen: false,
    }),
  ]);
}

function fetchNewest(state: TranscriptSyncState, size: TranscriptWindowSize): TranscriptSyncStep {
  // Raising the generation makes every answer to an earlier fetch fail the comparison in
  // `takePage` and `takeCatchUp`. The null epoch and place below accept whatever is newest.
  const generation = state.generation + 1;
  return to(
    {
      ...state,
      generation,
      phase: 'opening',
      openRtts: 0,
      pageInFlightGen: generation,
      pageInFlightIsOpen: true,
    },
    [fetchWindow(generation, size, { expectedEpoch: null, beforeSeq: null, isOpen: true })],
  );
}

function fetchWindow(
  generation: number,
  {
    byteBudget = DEFAULT_TRANSCRIPT_BYTE_BUDGET,
    targetUnits = DEFAULT_FIRST_PAINT_TARGET_UNITS,
  }: TranscriptWindowSize,
  place: Pick<TranscriptSyncEffectOf<'fetch-window'>, 'expectedEpoch' | 'beforeSeq' | 'isOpen'>,
): TranscriptSyncEffect {
  return { kind: 'fetch-window', generation, ...place, targetUnits, byteBudget };
}

function takePage(
  state: TranscriptSyncState,
  page: TranscriptSyncEventOf<'page-response'>,
): TranscriptSyncStep {
  if (page.generation !== state.generation) return to(state);
  if (page.ledgerEpoch < state.ledgerEpoch) {
    // The outdated page brings nothing, but it has ended the fetch. Without freeing the slot,
    // `loadOlder` would refuse to request another.
    return to(state.pageInFlightGen === page.generation ? { ...state, ...NO_PAGE_IN_FLIGHT } : state);
  }
  // An older page that resets the epoch holds a fresh window, so it replaces the current one
  // instead of joining it.
  if (!page.isOpen && !page.epochReset) return takeOlderPage(state, page);
  return replaceWindow(
    { ...state, phase: 'first_painted', openRtts: state.openRtts + (page.isOpen ? 1 : 0) },
    page,
  );
}

function takeOlderPage(
  state: TranscriptSyncState,
  page: TranscriptSyncEventOf<'page-response'>,
): TranscriptSyncStep {
  const { windowSeqs } = state;
  const { lowest } = windowSeqs;
  // The slot is freed and the head is noted before it is known whether the entries fit, as both
  // hold either way.
  const arrived = raiseKnownHead({ ...state, ...NO_PAGE_IN_FLIGHT }, page.headSeq);
  // The page must end exactly where the window begins, or there would be a hole. If the page was
  // requested before 8 and eviction has since moved the lower end to 9, joining it would leave out
  // 8. A page that doesn't say where it ends is taken to fit.
  const fits =
    windowSeqs.length > 0 && state.nextBeforeSeq === lowest && (page.beforeSeq ?? lowest) === lowest;
  if (!fits) return catchUpIfDue(arrived);

  // Drops the overlap: for a window that starts at 8, a page of 6, 7 and 8 adds 6 and 7.
  const older = takenEntries(page.entries).filter(({ seq }) => seq < lowest);
  const grown: TranscriptSyncState = {
    ...arrived,
    phase: 'first_painted',
    windowSeqs: SeqList.of([...older.map(({ seq }) => seq), ...windowSeqs]),
    nextBeforeSeq: olderCursor(page.nextBeforeSeq),
  };
  return catchUpIfDue(grown, [publish(grown, 'prepend', older, page.headSeq)]);
}

/** Replaces the current window by a complete one. */
function replaceWindow(
  state: TranscriptSyncState,
  answer: TranscriptSyncEventOf<'page-response' | 'catch-up-response'>,
): TranscriptSyncStep {
  const { ledgerEpoch, epochReset, headSeq } = answer;
  const entries = takenEntries(answer.entries);
  // A catch-up answer comes here only with an epoch reset. After a rewrite, what was hydrated
  // counts only for entries in the new window. Within the same epoch it stays valid even for
  // entries outside of it.
  const isRewritten = answer.kind === 'catch-up-response' || ledgerEpoch > state.ledgerEpoch;
  const entryIds = new Set(entries.map(({ id }) => id));
  // Without a reset the higher head wins: if 12 was announced while a page up to 10 was on its
  // way, 12 stays known and a catch-up follows.
  const replaced: TranscriptSyncState = {
    ...state,
    ...NO_PAGE_IN_FLIGHT,
    // Fetches of the epoch that is gone must not be taken for this one's, nor must its head.
    ...(epochReset && { generation: state.generation + 1, catchUpInFlightGen: null }),
    knownHeadSeq: epochReset ? headSeq : Math.max(state.knownHeadSeq, headSeq),
    verifiedHeadSeq: headSeq,
    ledgerEpoch,
    windowSeqs: SeqList.of(entries.map(({ seq }) => seq)),
    nextBeforeSeq: olderCursor(answer.nextBeforeSeq),
    hasNewer: false,
    hydratedIds: isRewritten ? state.hydratedIds.filter((id) => entryIds.has(id)) : state.hydratedIds,
  };
  return catchUpIfDue(replaced, [publish(replaced, 'replace', entries, headSeq)]);
}

function takeCatchUp(
  state: TranscriptSyncState,
  answer: TranscriptSyncEventOf<'catch-up-response'>,
): TranscriptSyncStep {
  if (answer.generation !== state.generation || answer.ledgerEpoch < state.ledgerEpoch) {
    // An answer that can't be used still ends its own request, so that the next catch-up isn't
    // blocked.
    return to(
      state.catchUpInFlightGen === answer.generation ? { ...state, catchUpInFlightGen: null } : state,
    );
  }
  if (answer.epochReset) return replaceWindow(state, answer);

  const { headSeq, hasMoreNewer } = answer;
  // Live entries may have moved the tail since the request. With the tail at 11, an answer of 11
  // and 12 adds only 12.
  const newer = takenEntries(answer.entries).filter(({ seq }) => seq > state.windowSeqs.highest);
  const hasGrown = newer.length > 0;
  // A complete answer settles the head that was known before the request. A higher one belonged to an earlier epoch,
  // and would be requested for ever.
  const isHeadSettled = !hasMoreNewer && state.knownHeadSeq === state.catchUpKnownHeadSeq;
  // The pending mark drives the next slice. If 11 and 12 arrive with head 14 and more to come, 14
  // is stored as verified, so comparing heads would no longer show that anything is due.
  const caughtUp: TranscriptSyncState = {
    ...state,
    windowSeqs: newer.reduce((seqs, { seq }) => seqs.append(seq), state.windowSeqs),
    knownHeadSeq: isHeadSettled ? headSeq : Math.max(state.knownHeadSeq, headSeq),
    verifiedHeadSeq:
      hasMoreNewer && !hasGrown ? state.verifiedHeadSeq : Math.max(state.verifiedHeadSeq, headSeq),
    catchUpInFlightGen: null,
    catchUpPendingVerify: hasMoreNewer && hasGrown,
  };
  // The window is published before the next slice is requested, and not at all if nothing was
  // added.
  return catchUpIfDue(caughtUp, hasGrown ? [publish(caughtUp, 'append', newer, caughtUp.knownHeadSeq)] : []);
}

function takeLiveAppend(
  state: TranscriptSyncState,
  { ledgerEpoch, entry, prevSeq }: TranscriptSyncEventOf<'live-append'>,
): TranscriptSyncStep {
  const isWatched = state.mutability === 'active_tail' && state.phase === 'first_painted';
  // A heavy entry is dropped before it can raise the known head, so it doesn't lead to a catch-up
  // either.
  if (!isWatched || ledgerEpoch < state.ledgerEpoch || isHeavy(entry)) return to(state);

  const informed = raiseKnownHead(state, entry.seq);
  const tail = state.windowSeqs.highest;
  const isRewritten = ledgerEpoch > state.ledgerEpoch;
  // The predecessor must be the tail, as numbers may have gaps: 12 after 10 fits if its
  // predecessor is 10, but not if it is 11. A missing predecessor counts as 0.
  const continues = !state.hasNewer && !isRewritten && (prevSeq ?? 0) === tail && entry.seq > tail;
  if (!continues) {
    // The entry itself isn't stored. The catch-up brings it along with what lies before it. A
    // newer epoch forces one even if its numbers are lower than the known head.
    return catchUpIfDue({ ...informed, catchUpPendingVerify: state.catchUpPendingVerify || isRewritten });
  }
  const grown = { ...informed, windowSeqs: state.windowSeqs.append(entry.seq) };
  return to(grown, [publish(grown, 'append', [entry], grown.knownHeadSeq)]);
}

/**
 * Never lowers the head. That happens only in `replaceWindow` after a reset and in `takeCatchUp`
 * when a complete answer settles it.
 */
function raiseKnownHead(state: TranscriptSyncState, headSeq: number): TranscriptSyncState {
  return { ...state, knownHeadSeq: Math.max(state.knownHeadSeq, headSeq) };
}

/** The window is meant to reach the transcript's newest entry. */
function followsTail({ mutability, phase, hasNewer }: TranscriptSyncState): boolean {
  return mutability === 'active_tail' && phase === 'first_painted' && !hasNewer;
}

/**
 * Every path that may reveal newer entries ends here, so at most one catch-up is in flight. The
 * given effects stay in front of the fetch.
 */
function catchUpIfDue(state: TranscriptSyncState, effects: TranscriptSyncEffect[] = []): TranscriptSyncStep {
  const { generation, ledgerEpoch, knownHeadSeq, verifiedHeadSeq } = state;
  const tail = state.windowSeqs.highest;
  // An open page may replace the window, and an older one calls this function again when it
  // arrives, so waiting loses nothing.
  const isFree = state.catchUpInFlightGen === null && state.pageInFlightGen === null;
  // The verified head counts beside the tail because heavy entries are left out of the window. If
  // 13 and 14 are heavy, the tail stays at 12 though the window is complete up to 14, and
  // comparing with the tail alone would request them again and again.
  const isDue = state.catchUpPendingVerify || knownHeadSeq > Math.max(tail, verifiedHeadSeq);
  if (!followsTail(state) || !isFree || !isDue) return to(state, effects);
  // The head known now is stored with the request. `takeCatchUp` compares it to tell whether
  // something newer was announced in the meantime.
  return to(
    {
      ...state,
      catchUpInFlightGen: generation,
      catchUpKnownHeadSeq: knownHeadSeq,
      catchUpPendingVerify: false,
    },
    [
      ...effects,
      {
        kind: 'fetch-catch-up',
        generation,
        expectedEpoch: ledgerEpoch,
        afterSeq: tail,
        byteBudget: DEFAULT_TRANSCRIPT_BYTE_BUDGET,
      },
    ],
  );
}

/**
 * Expects the state after the change, so that the cursor and flags match the entries. For
 * `prepend` and `append` the entries are only the added ones.
 */
function publish(
  { ledgerEpoch, nextBeforeSeq, hasNewer }: TranscriptSyncState,
  mode: TranscriptSyncEffectOf<'publish-window'>['mode'],
  entries: readonly TranscriptWindowEntry[],
  headSeq: number,
): TranscriptSyncEffect {
  const hasOlder = nextBeforeSeq !== null;
  return {
    kind: 'publish-window',
    mode,
    entries,
    ledgerEpoch,
    nextBeforeSeq,
    hasOlder,
    hasNewer,
    headSeq,
  };
}

/** The full form of a heavy entry is fetched only when the user opens it. */
function isHeavy({ payloadMode }: TranscriptWindowEntry): boolean {
  return payloadMode === 'full_heavy';
}

function takenEntries(entries: readonly TranscriptWindowEntry[]): TranscriptWindowEntry[] {
  // `filter` makes a new array, so sorting it in place leaves the answer's own list untouched.
  return entries.filter((entry) => !isHeavy(entry)).sort((a, b) => a.seq - b.seq);
}

function olderCursor(nextBeforeSeq: number | null): number | null {
  // A cursor of 0 or less has nothing before it and becomes null, which stops `loadOlder`.
  return nextBeforeSeq !== null && nextBeforeSeq > 0 ? nextBeforeSeq : null;
}

function expand(state: TranscriptSyncState, entryIds: readonly string[]): TranscriptSyncStep {
  if (state.phase !== 'first_painted') return to(state);
  const underWay = new Set([...state.hydratedIds, ...state.hydratingIds]);
  // Starting from an empty list removes repeated and empty ids. With b hydrated, a, a, an empty id
  // and b leave just a.
  const requested = withIds([], entryIds).filter((id) => !underWay.has(id));
  return to(
    {
      ...state,
      expandedIds: withIds(state.expandedIds, entryIds),
      hydratingIds: withIds(state.hydratingIds, requested),
    },
    requested.length > 0
      ? [{ kind: 'hydrate-entries', expectedEpoch: state.ledgerEpoch, entryIds: requested }]
      : [],
  );
}

function takeHydrated(
  state: TranscriptSyncState,
  answer: TranscriptSyncEventOf<'hydrate-response'>,
): TranscriptSyncState {
  // The ids are freed whatever the answer holds, so one that was requested but didn't arrive can
  // be requested again.
  const freed = { ...state, hydratingIds: withoutIds(state.hydratingIds, answer.requestedIds) };
  if (answer.epochMismatch || answer.ledgerEpoch !== state.ledgerEpoch) return freed;
  const expanded = new Set(state.expandedIds);
  const arrived = answer.hydratedIds.filter((id) => expanded.has(id));
  return { ...freed, hydratedIds: withIds(state.hydratedIds, arrived) };
}

function withIds(ids: readonly string[], added: readonly string[]): readonly string[] {
  const all = new Set([...ids, ...added.filter((id) => id !== '')]);
  // Equal sizes mean that nothing was added, provided `ids` has no duplicates. Returning the same
  // array lets the step recognize an unchanged state.
  return all.size === ids.length ? ids : [...all];
}

function withoutIds(ids: readonly string[], removed: readonly string[]): readonly string[] {
  const gone = new Set(removed);
  const rest = ids.filter((id) => !gone.has(id));
  return rest.length === ids.length ? ids : rest;
}

function evictOldest(state: TranscriptSyncState, windowCap: number): TranscriptSyncState {
  const { phase, hasNewer, windowSeqs } = state;
  // A cap below 1 must stop here: `slice(-0)` would keep the whole window, and an empty one has no
  // lower end to page from.
  if (phase !== 'first_painted' || hasNewer || windowCap < 1 || windowSeqs.length <= windowCap) return state;
  const kept = SeqList.of([...windowSeqs].slice(-windowCap));
  // The cursor moves with the lower end, because `takeOlderPage` accepts a page only while the two
  // are equal. Cutting 8 to 11 down to three entries gives 9 for both.
  return { ...state, windowSeqs: kept, nextBeforeSeq: kept.lowest };
}
