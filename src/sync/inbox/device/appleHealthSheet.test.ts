/*
 * Opens and closes the sheet through its store under fake timers, to pin down when each opening's
 * promise resolves and with what.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { appleHealthSheetStore, closeAppleHealthSheet, openAppleHealthSheet } from './appleHealthSheet';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a closed sheet answers once it is gone from the screen, a replaced one at once', async () => {
  const answers: string[] = [];
  const open = (name: string) =>
    void openAppleHealthSheet('agent', 'undetermined').then((answer) => answers.push(`${name}: ${answer}`));
  open('first');
  open('second');
  // Runs the waiting promise callbacks without moving the clock.
  await vi.advanceTimersByTimeAsync(0);
  expect(answers).toEqual(['first: dismiss']);

  closeAppleHealthSheet('authorize');
  // The request has left the store, so this call returns early and `authorize` stands.
  closeAppleHealthSheet('dismiss');
  expect(appleHealthSheetStore.getState().request).toBeNull();
  // One short of the 700 ms delay.
  await vi.advanceTimersByTimeAsync(699);
  expect(answers).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(answers).toEqual(['first: dismiss', 'second: authorize']);
});
