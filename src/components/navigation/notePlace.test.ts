// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { setCurrentRoute } from '@/utils/currentRoute';
import { notePlace } from './notePlace';
import { conversationOpened } from './runConversationNav';
import { useWobbaTabStore } from './wobbaTabStore';

/**
 * Sent from the body, the event has to bubble to reach a listener higher up.
 */
const input = (event: Event) => document.body.dispatchEvent(event);

// The count of moves can't be reset from here and needn't be, since only a change after
// `notePlace` matters.
beforeEach(() => {
  setCurrentRoute('/');
  useWobbaTabStore.getState().setTab('home');
});

// The slider sends a plain `Event` and the typing an `InputEvent` with data; only the latter
// counts as a move. The last two cases leave route and tab as they are, so the counter alone
// reveals them.
test.each([
  ['waited', true, () => {}],
  ['moved a slider', true, () => input(new Event('input', { bubbles: true }))],
  ['typed', false, () => input(new InputEvent('input', { bubbles: true, data: 'a' }))],
  ['opened a page', false, () => setCurrentRoute('/settings')],
  ['chose a tab', false, () => useWobbaTabStore.getState().setTab('ideas')],
  ['opened a conversation that has the same route', false, () => conversationOpened.emit()],
  ['gone back to one', false, () => dispatchEvent(new PopStateEvent('popstate'))],
])('a user who has %s meanwhile: still here %s', (_what, isStillHere, act) => {
  const isHere = notePlace();
  act();
  expect(isHere()).toBe(isStillHere);
});
