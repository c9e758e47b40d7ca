// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { applyReactionsFromPage, useMessageReactionBadges, useReactionStore } from './reactionStore';

/**
 * Can be taken once for all tests, because the reset below merges a new `bySession` into the state
 * and leaves the actions in place.
 */
const { forget } = useReactionStore.getState();
/**
 * The spread comes last, so an event can override any default. `createdAt` is left out, which the
 * store's sanitizing fills in.
 */
const applyPage = (sessionId: string, ...events: { seq: number; [field: string]: unknown }[]) =>
  applyReactionsFromPage(sessionId, {
    reactions: events.map((event) => ({
      messageId: 'm1',
      emoji: '👍',
      actor: 'user',
      action: 'add',
      ...event,
    })),
  });

// React warns about updates wrapped in `act` unless this global is set.
beforeAll(() => vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true));
afterAll(() => vi.unstubAllGlobals());
beforeEach(() => useReactionStore.setState({ bySession: new Map() }));

test('subscribers are notified only of changes', () => {
  const notified = vi.fn();
  const unsubscribe = useReactionStore.subscribe(notified);
  applyPage('s1', { seq: 1 });
  expect(notified).toHaveBeenCalledTimes(1);
  // An equal `seq` isn't newer, so the fold stays the same object and the store sets nothing.
  applyPage('s1', { seq: 1 });
  // The first three have no `reactions` and never reach the store; the last two reach it but yield
  // no events.
  for (const page of [null, 'page', {}, { reactions: null }, { reactions: [] }]) {
    applyReactionsFromPage('s1', page);
  }
  forget('s2');
  expect(notified).toHaveBeenCalledTimes(1);
  forget('s1');
  expect(useReactionStore.getState().bySession.size).toBe(0);
  unsubscribe();
});

test('a message renders only when its own reactions change', () => {
  let drawings = 0;
  function Badges() {
    drawings++;
    return useMessageReactionBadges('s1', 'm1').map(({ emoji }) => emoji);
  }
  const place = document.createElement('div');
  const root = createRoot(place);
  act(() => root.render(<Badges />));
  act(() => applyPage('s1', { seq: 1 }));
  expect([place.textContent, drawings]).toEqual(['👍', 2]);
  // The first event does replace the fold, as its `seq` is newer, but the standing keys of 'm1'
  // remain equal, and the shallow comparison holds the render back.
  act(() => applyPage('s1', { seq: 2 }, { seq: 3, messageId: 'm2' }));
  act(() => applyPage('s2', { seq: 4 }));
  expect(drawings).toBe(2);
  act(() => applyPage('s1', { seq: 5, action: 'remove' }));
  expect([place.textContent, drawings]).toEqual(['', 3]);
  act(() => root.unmount());
});
