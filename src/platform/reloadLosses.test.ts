// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { reloadApp } from './reloadApp';
import { askBeforeLeaving, changeUnderWay, noteReloadLoss, reloadWouldLose } from './reloadLosses';

/**
 * The event is sent after the value is set and bubbles, so that a listener above the field can
 * hear it.
 */
function type(testId: string, value: string): HTMLInputElement {
  const field = document.createElement('input');
  field.dataset.testid = testId;
  document.body.append(field);
  field.value = value;
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  return field;
}

test('typed words hold back a reload while they stand in a field that does not keep them', () => {
  // The clock is set by hand, since `reloadWouldLose` compares `performance.now()` with the time
  // of the last input.
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  type('chat-composer', 'a draft');
  expect(reloadWouldLose()).toBe(true);
  // The pause of 2,000 ms is over, and the composer's words don't count.
  now.mockReturnValue(60_000);
  expect(reloadWouldLose()).toBe(false);

  const name = type('name', 'Clo');
  // The last input was at 60,000, so only the words left in the field can make this true.
  now.mockReturnValue(120_000);
  expect(reloadWouldLose()).toBe(true);
  // No event is sent: the check reads the field's current value. Emptied, the field can't affect
  // the later tests either.
  name.value = '';
  expect(reloadWouldLose()).toBe(false);
  now.mockRestore();
});

test('so do a change without an answer, even one that fails, and what a feature has noted', async () => {
  // Far past the last input, so that typing can't account for the results.
  vi.spyOn(performance, 'now').mockReturnValue(999_999);
  let refuse = (_error: Error) => {};
  const change = changeUnderWay(
    new Promise((_resolve, reject) => {
      refuse = reject;
    }),
  );
  expect(reloadWouldLose()).toBe(true);
  refuse(new Error('refused'));
  // `changeUnderWay` returns the same promise, so the caller still gets the rejection. Its own
  // handlers were attached first, and the count is back at 0 by the next line.
  await expect(change).rejects.toThrow('refused');
  expect(reloadWouldLose()).toBe(false);

  let isInCall = true;
  noteReloadLoss(() => isInCall);
  expect(reloadWouldLose()).toBe(true);
  isInCall = false;
  expect(reloadWouldLose()).toBe(false);
});

test('the browser asks before the user leaves with something that would be lost, and not when the app reloads', async () => {
  let holdsFile = false;
  askBeforeLeaving(() => holdsFile);
  // `dispatchEvent` returns false once a listener has called `preventDefault`, so true means that
  // the user leaves unasked.
  const leave = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(leave()).toBe(true);
  holdsFile = true;
  expect(leave()).toBe(false);
  vi.spyOn(window.location, 'reload').mockImplementation(() => {});
  // Sets a flag that nothing resets, so this step has to come last.
  await reloadApp();
  expect(leave()).toBe(true);
});
