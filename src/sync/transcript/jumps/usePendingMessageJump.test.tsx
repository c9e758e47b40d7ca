// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { requestsByHand } from '../windowSync/requestsByHand.fixture';
import { cancelMessageJump, peekMessageJump, requestMessageJump } from './messageJump';
import { type PendingMessageJumpOptions, usePendingMessageJump } from './usePendingMessageJump';

const rowsOf = (...ids: string[]) => ids.map((id) => ({ id }));

/** A conversation on screen, and what the jump did with it. */
function showConversation(change: Partial<PendingMessageJumpOptions> = {}) {
  // What the callbacks did, in order. The tests compare the whole list, so an unexpected extra
  // call fails them too.
  const done: string[] = [];
  let options: PendingMessageJumpOptions = {
    sessionId: 'a',
    rows: rowsOf('m5', 'm6'),
    hasOlder: true,
    isLoadingOlder: false,
    isCachePlaceholder: false,
    isLoaded: true,
    loadOlder: () => done.push('older'),
    // push returns the new length, so this records the scroll and also reports that the row could
    // be reached.
    scrollToIndex: (index) => done.push(`scroll ${index}`) > 0,
    onFound: (messageId) => done.push(`found ${messageId}`),
    onNotFound: (messageId) => done.push(`no ${messageId}`),
    ...change,
  };
  const view = drawHook(() => usePendingMessageJump(options));
  const draw = (next: Partial<PendingMessageJumpOptions>) => {
    // Changes build on the previous options: what one draw sets stays in force for the later ones.
    options = { ...options, ...next };
    view.draw(() => usePendingMessageJump(options));
  };
  return { done, draw, unmount: view.unmount };
}

// Pending jumps live in a module-level map, so one left behind by a failed test would reach the
// next test.
afterEach(() => cancelMessageJump('a'));

test('a jump waits for the rows around its message, and the same quote leads there again', async () => {
  const loads = requestsByHand<[messageId: string], boolean>();
  const { done, draw, unmount } = showConversation({ loadAround: loads.ask });
  const jump = async () => {
    act(() => requestMessageJump('a', 'm1'));
    expect(done).toEqual([]);
    const load = loads.next();
    expect(load.args).toEqual(['m1']);
    // Drawing the row is not enough: with loadAround given, the hook searches only once the load
    // for this very jump has settled. Then m1 is found at index 1.
    draw({ rows: rowsOf('m0', 'm1') });
    await act(async () => load.answer(true));
    expect(done.splice(0)).toEqual(['scroll 1', 'found m1']);
    expect(peekMessageJump('a')).toBeNull();
  };
  await jump();
  // The rows already contain m1 now, yet a new request is a new jump object, so the surroundings
  // are loaded again before anything scrolls.
  await jump();
  unmount();
});

test('the answer for a jump that another one replaced starts nothing', async () => {
  const loads = requestsByHand<[messageId: string], boolean>();
  const { done, unmount } = showConversation({ loadAround: loads.ask });
  act(() => requestMessageJump('a', 'm5'));
  // Replacing the jump runs the effect's cleanup, which marks the first load as unwanted. Its
  // answer then scrolls nowhere, although m5 is on screen.
  act(() => requestMessageJump('a', 'm6'));
  const [first, second] = [loads.next(), loads.next()];
  await act(async () => first.answer(true));
  expect(done).toEqual([]);
  await act(async () => second.answer(true));
  expect(done).toEqual(['scroll 1', 'found m6']);
  unmount();
});

test('without such loads it goes back page by page, requesting each once, until nothing is older', () => {
  const { done, draw, unmount } = showConversation();
  act(() => requestMessageJump('a', 'm1'));
  draw({ isLoadingOlder: true });
  // The rows are the same as when the first page was requested, so their key matches and no second
  // request goes out.
  draw({ isLoadingOlder: false });
  expect(done).toEqual(['older']);
  // The first row is now m3 instead of m5, which changes the key and lets the next page be
  // requested. The last draw has nothing older left, so the jump is given up.
  draw({ rows: rowsOf('m3', 'm4', 'm5', 'm6') });
  draw({ rows: rowsOf('m2', 'm3', 'm4', 'm5', 'm6'), hasOlder: false });
  expect(done).toEqual(['older', 'older', 'no m1']);
  expect(peekMessageJump('a')).toBeNull();
  unmount();
});

test('a row that can not be scrolled to yet is tried again when the rows change', () => {
  const { done, draw, unmount } = showConversation({ scrollToIndex: () => false });
  act(() => requestMessageJump('a', 'm5'));
  expect([done, peekMessageJump('a')?.messageId]).toEqual([[], 'm5']);
  // The new rows array is what runs the step again; a changed scrollToIndex alone would not, since
  // the effect does not depend on it.
  draw({ rows: rowsOf('m5'), scrollToIndex: () => true });
  expect(done).toEqual(['found m5']);
  unmount();
});
