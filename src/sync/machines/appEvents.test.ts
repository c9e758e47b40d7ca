// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { publishAppEvent, subscribeAppEvent, subscribeCardInvalidatingHints } from './appEvents';

test('all current subscribers are notified, and the window too, whatever a handler does', () => {
  const received: unknown[] = [];
  const receive = (detail: unknown) => received.push(detail);
  const ends = [
    subscribeAppEvent('norvo:card-updated', () => {
      // Ends the next subscription in the middle of an event. That handler still receives 1, but
      // not the 2 published afterwards.
      ends[1]?.();
      throw new Error('broken feature');
    }),
    subscribeAppEvent('norvo:card-updated', receive),
  ];
  // The same handler merges with its first subscription: it gets 1 once, and the single end above
  // removes it altogether.
  subscribeAppEvent('norvo:card-updated', receive);
  // The window gets both events although a subscriber throws each time, since that error doesn't
  // reach `publishAppEvent`.
  const onWindow = vi.fn((event: Event) => (event instanceof CustomEvent ? event.detail : null));
  window.addEventListener('norvo:card-updated', onWindow);

  publishAppEvent('norvo:card-updated', 1);
  publishAppEvent('norvo:card-updated', 2);
  expect(received).toEqual([1]);
  expect(onWindow.mock.results.map(({ value }) => value)).toEqual([1, 2]);
  window.removeEventListener('norvo:card-updated', onWindow);
});

test('cards may have changed after every action but "created" and "held"', () => {
  const callback = vi.fn();
  const end = subscribeCardInvalidatingHints(callback);
  publishAppEvent('norvo:secret-prompt-updated', { action: 'created' });
  publishAppEvent('norvo:user-question-updated', { action: 'held' });
  expect(callback).not.toHaveBeenCalled();
  publishAppEvent('norvo:secret-prompt-updated', { action: 'refetch' });
  // A detail without an action, or no detail at all, counts as a possible change: a needless
  // refresh is harmless, a missed one leaves old cards.
  publishAppEvent('norvo:user-question-updated', {});
  publishAppEvent('norvo:user-question-updated', null);
  expect(callback).toHaveBeenCalledTimes(3);
  end();
  publishAppEvent('norvo:user-question-updated', {});
  expect(callback).toHaveBeenCalledTimes(3);
});
