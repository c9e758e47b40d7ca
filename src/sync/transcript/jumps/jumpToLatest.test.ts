/*
 * Checks that the button appears only past the threshold, not at it, and that pressing it scrolls
 * only when the window already reaches the newest message and no older page is loading.
 */
import { expect, test } from 'vitest';
import { jumpToLatestAction, jumpToLatestVisibilityTransition } from './jumpToLatest';

test('the way back to the end shows beyond 300 pixels, and fetches what the window lacks', () => {
  expect(jumpToLatestVisibilityTransition(300, false)).toEqual({ next: false, changed: false });
  expect(jumpToLatestVisibilityTransition(301, false)).toEqual({ next: true, changed: true });
  const kindAt = (hasNewerMessages: boolean, isLoadingOlder: boolean) =>
    jumpToLatestAction({ hasNewerMessages, isLoadingOlder }).kind;
  expect([kindAt(false, false), kindAt(true, false), kindAt(false, true)]).toEqual([
    'scroll',
    'fetch',
    'fetch',
  ]);
});
