/*
 * Checks how loads around a message share one session's newest-page slot with jumps and with
 * deferred loads. The loader works on the real store, request order, scopes and jump functions,
 * while page requests wait until a test answers or fails them, and loads of the visible transcript
 * are merely recorded. Time passes only when a test moves its clock, so pending promises have to
 * settle first, or the timer to be passed may not be set yet. The store and the jumps outlive a
 * test, which is why session "a" is removed after each one.
 */
import { afterEach, expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import type { VisibleLoadOptions } from '../engine/syncMembers';
import { storage } from '../store/storage';
import { sessionRow, textRecord } from '../store/testRecords.fixture';
import {
  cancelMessageJump,
  peekMessageJump,
  releaseMessageJumpHold,
  requestMessageJump,
} from '../transcript/jumps/messageJump';
import { TranscriptRequestScopes } from '../transcript/loadRules/requestScopes';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { AnchoredLoads } from './anchoredLoads';
import type { LoadSessionMessages } from './pageLoader';
import { PageRequestOrder } from './pageRequestOrder';

const { applySessions, applyDaemonInfo, deleteSession, updateMessagesPagination, upsertSessionMessages } =
  storage.getState();

/** Session "a", whose pages are answered by the test. */
function setUp({ capabilities = ['session-message-anchor.v1'] } = {}) {
  applySessions([sessionRow()]);
  // With the machine's info in the store, a load doesn't wait for a hello, so its request is in
  // `pages.waiting` as soon as the call returns.
  applyDaemonInfo('m', { version: '1', capabilities });
  const clock = manualClock();
  const pages = requestsByHand<Parameters<LoadSessionMessages>, boolean>();
  const visibleLoads: VisibleLoadOptions[] = [];
  const pageRequests = new PageRequestOrder();
  const transcriptScopes = new TranscriptRequestScopes();
  const loads = new AnchoredLoads(
    {
      pageRequests,
      transcriptScopes,
      loadSessionMessages: pages.ask,
      loadVisibleSessionMessages: async (_, options = {}) => void visibleLoads.push(options),
    },
    clock,
  );
  /** Does what a load of the newest page does when a jump defers it. */
  const defer = () => {
    // Only an active jump or load may defer, and whoever defers must also schedule the expiry, or
    // nothing might make up for the load.
    expect(loads.anchorJumps.active('a')).toBe(true);
    loads.anchorJumps.defer('a');
    loads.scheduleAnchorHoldExpiry('a');
  };
  return { clock, pages, visibleLoads, pageRequests, transcriptScopes, loads, defer };
}

afterEach(() => {
  cancelMessageJump('a');
  deleteSession('a');
});

test('requests for the same message share a load, and the tail is free when the last load has ended', async () => {
  const { pages, pageRequests, transcriptScopes, loads } = setUp();
  const first = loads.loadMessagesAround('a', 'm1');
  expect(loads.loadMessagesAround('a', 'm1')).toBe(first);
  const second = loads.loadMessagesAround('a', 'm2');
  expect(pages.waiting.map(({ args }) => args[1]?.aroundMessageId)).toEqual(['m1', 'm2']);
  // The page loader is replaced here, so the test itself issues the anchor scope that the end of
  // the last load has to release.
  transcriptScopes.issue(storage.getState(), 'a', 'anchor');

  pages.next().answer(false);
  expect(await first).toBe(false);
  const isTailBusy = () => [
    loads.anchorJumps.active('a'),
    transcriptScopes.holdsAnchor('a'),
    pageRequests.isLatestInFlight('a'),
  ];
  // The load around "m2" began later and still runs, so the end of the first one must free none of
  // the three.
  expect(isTailBusy()).toEqual([true, true, true]);
  pages.next().fail();
  await expect(second).rejects.toThrow('unreachable');
  expect(isTailBusy()).toEqual([false, false, false]);
});

test('a machine that does not support loads around a message returns its newest page, unless something else was requested meanwhile', async () => {
  const old = setUp({ capabilities: [] });
  const plain = old.loads.loadMessagesAround('a', 'm1');
  expect(old.pages.waiting.map(({ args }) => args[1])).toMatchObject([{ limit: 100, resetViewport: false }]);
  expect(old.pages.waiting[0]?.args[1]).not.toHaveProperty('aroundMessageId');
  old.pages.next().answer(true);
  expect(await plain).toBe(true);

  const { loads, pages, pageRequests } = setUp();
  const answerUnsupported = () => {
    const { args, answer } = pages.next();
    // The loader reports a missing capability through the probe object that it was given, so the
    // flag has to be set before the answer resolves.
    Object.assign(args[1]?.anchorProbe ?? {}, { unsupported: true });
    answer(false);
  };
  const retried = loads.loadMessagesAround('a', 'm1');
  answerUnsupported();
  // The second request is sent only after the first answer has been processed.
  await settled();
  pages.next().answer(true);
  expect(await retried).toBe(true);

  const superseded = loads.loadMessagesAround('a', 'm1');
  // Takes the newest-page slot from the running load. Its token no longer owns the slot, so the
  // unsupported answer isn't followed by a plain request.
  pageRequests.beginLatest('a');
  answerUnsupported();
  expect(await superseded).toBe(false);
  expect(pages.waiting).toHaveLength(0);
});

test.each<[string, string[], (page: { fail(): void; answer(isPublished: boolean): void }) => void]>([
  ['that ignores them', [], () => {}],
  ['that fails', ['session-message-anchor.v1'], (page) => page.fail()],
  ['that returns another page', ['session-message-anchor.v1'], (page) => page.answer(false)],
])('a window is not continued by a machine %s, and stays as it is', async (_, capabilities, settle) => {
  const { loads, pages, pageRequests } = setUp({ capabilities });
  upsertSessionMessages('a', [textRecord(1)]);
  const more = loads.loadNewerMessages('a');
  // Where the machine has the capability, the first call still waits for its page, and this one is
  // turned away without a request.
  expect(await loads.loadNewerMessages('a')).toBe(false);
  // Emptying the list lets the last check see whether a further request, such as one with the
  // larger limit, was sent after these. A machine without the capability has received none, and
  // the loop does nothing.
  for (const page of pages.waiting.splice(0)) {
    expect(page.args[1]).toMatchObject({ aroundMessageId: 'r1', joinsWindow: true });
    settle(page);
  }
  expect(await more).toBe(false);
  expect([pages.waiting.length, pageRequests.isLatestInFlight('a')]).toEqual([0, false]);
});

test('a conversation whose message can not be loaded shows its newest page instead', async () => {
  const { clock, loads, pages, visibleLoads } = setUp();
  requestMessageJump('a', 'm1');
  const opened = loads.openAtAnchor('a', 'm1');
  // Three attempts, with pauses of 250 and 500 ms between them; nothing is waited for after the
  // last. Each failed load also tries to flush, but the jump's hold blocks that, so no fallback
  // may show before the third failure.
  for (const pauseMs of [250, 500, 0]) {
    expect(visibleLoads).toEqual([]);
    pages.next().fail();
    await settled();
    clock.pass(pauseMs);
    await settled();
  }
  await opened;
  expect(visibleLoads).toEqual([{ force: true, reason: 'anchor-fallback' }]);
  // Giving up releases only the hold; the jump itself stays pending.
  expect(peekMessageJump('a')?.messageId).toBe('m1');
});

test('opening a message stops when another jump replaces it, whose hold stays', async () => {
  const { clock, loads, pages, visibleLoads } = setUp();
  requestMessageJump('a', 'm1');
  const opened = loads.openAtAnchor('a', 'm1');
  // The same message again, but a new jump object. The loader compares the objects, so an equal
  // message id doesn't keep the first opening alive, and it must not release the hold of the
  // second jump.
  requestMessageJump('a', 'm1');
  pages.next().answer(false);
  await settled();
  clock.pass(250);
  await opened;
  expect(pages.waiting).toHaveLength(0);
  expect(loads.anchorJumps.active('a')).toBe(true);
  expect(visibleLoads).toEqual([]);
});

test('a load that was deferred is made up for when the jump is over, unless the user still reads older messages', () => {
  const { loads, visibleLoads, defer } = setUp();
  // With a message resident, the flush asks for a silent reconcile. Without one it would ask for
  // the visible fallback load.
  upsertSessionMessages('a', [textRecord(1)]);
  const finishJump = () => {
    requestMessageJump('a', 'm1');
    defer();
    // Does nothing while the jump is active, and keeps the deferral for the flush after the
    // cancel. That one takes it, so the third flush finds nothing to make up for.
    loads.flushDeferredAfterAnchor('a');
    cancelMessageJump('a');
    loads.flushDeferredAfterAnchor('a');
    loads.flushDeferredAfterAnchor('a');
  };
  finishJump();
  const reconcile = { force: true, silent: true, preserveViewport: true, reason: 'anchor-deferred' };
  expect(visibleLoads).toEqual([reconcile]);
  // The resident window no longer reaches the newest message, and a reconcile would pull the
  // reader away from it.
  updateMessagesPagination('a', { hasNewerMessages: true });
  finishJump();
  expect(visibleLoads).toEqual([reconcile]);
});

test('a hold that expires is noticed, and a newest page on its way needs no other', () => {
  const { clock, loads, pageRequests, visibleLoads, defer } = setUp();
  requestMessageJump('a', 'm1');
  defer();
  // The second call finds a timer for the session and sets no other. With two timers, each would
  // flush at the end and the last count would be 2.
  defer();
  // The timer fires while the jump still holds, so it is only set again.
  clock.pass(20_050);
  expect(visibleLoads).toEqual([]);
  releaseMessageJumpHold('a');
  const token = pageRequests.beginLatest('a');
  // Returns before it takes the deferral, because a newest page is in flight. The timer that was
  // set again can therefore still make up for it.
  loads.flushDeferredAfterAnchor('a');
  expect(visibleLoads).toEqual([]);
  pageRequests.finishLatest('a', token);
  clock.pass(20_050);
  expect(visibleLoads).toHaveLength(1);
});
