/*
 * Checks `createConfirmChange` and `orGone` with a mocked change and a mocked look-up, on fake
 * timers. `setUp` makes a change that fails with a lost answer and a look-up that finds nothing,
 * so each test overrides just the calls it is about. `press` turns a rejection into a value, which
 * lets a test compare an error like an answer. The last two tests call `orGone` and `confirm`
 * without `press`, because nothing there waits for a pause.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { failedCallError, UnansweredChange } from '@/utils/rpcError';
import { createConfirmChange, orGone } from './confirmChange';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const lost = new UnansweredChange(failedCallError('operation has timed out'));

function setUp(options = {}) {
  const confirm = createConfirmChange<string>(options);
  const change = vi.fn<() => Promise<string>>().mockRejectedValue(lost);
  const find = vi.fn<() => Promise<string | null>>().mockResolvedValue(null);
  const press = async (look = find) => {
    const outcome = confirm('plums', change, look).catch((error: unknown) => error);
    // Runs through the pauses of 1,500 and 3,000 ms between looks. The `catch` above is attached
    // first, so a failure during this wait is already handled.
    await vi.runAllTimersAsync();
    return outcome;
  };
  return { confirm, change, find, press };
}

test('a lost answer is looked up, and a refusal is not', async () => {
  const { change, find, press } = setUp();
  // A look that fails counts as one that finds nothing: the looks at 0 and 1,500 ms give nothing,
  // the one at 4,500 ms gives "late".
  find.mockResolvedValueOnce(null).mockRejectedValueOnce(new Error('away')).mockResolvedValueOnce('late');
  expect(await press()).toBe('late');
  expect([change, find].map(({ mock }) => mock.calls.length)).toEqual([1, 3]);

  const refusal = new Error('no');
  change.mockRejectedValueOnce(refusal);
  expect(await press()).toBe(refusal);
  expect(find).toHaveBeenCalledTimes(3);
});

test('what can be done only once is first looked for before another try, as things were before the earlier one', async () => {
  const { change, find, press } = setUp();
  expect(await press()).toBe(lost);
  const blind = vi.fn(async () => null);
  // A failed look before the retry ends that press without making the change, and the remembered
  // look stays for the next press.
  find.mockRejectedValueOnce(new Error('away'));
  expect(await press(blind)).toEqual(new Error('away'));
  find.mockResolvedValueOnce('late');
  expect(await press(blind)).toBe('late');
  expect([change, blind].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);

  change.mockResolvedValueOnce('anew');
  expect(await press(blind)).toBe('anew');

  expect(await press()).toBe(lost);
  // Reaches the end of the remembered time, so the old `find` is dropped and its misleading result
  // never gets returned.
  vi.advanceTimersByTime(600_000);
  find.mockResolvedValue('of something else');
  change.mockResolvedValueOnce('much later');
  expect(await press(blind)).toBe('much later');
});

test('after an unknown outcome, another press is a new wish', async () => {
  const { change, find, press } = setUp({ isNewWish: true });
  expect(await press()).toBe(lost);
  find.mockResolvedValue('of the earlier press');
  change.mockResolvedValueOnce('anew');
  expect(await press()).toBe('anew');
});

test('what somebody else has removed already is removed', async () => {
  const { change, find } = setUp();
  const offline = failedCallError('Target machine is offline: m');
  // The `Once` value comes first: the undelivered call fails without a look, and the calls after
  // it get the refusal.
  change.mockRejectedValue(new Error('There is no such persona')).mockRejectedValueOnce(offline);
  await expect(orGone(change, find)).rejects.toBe(offline);
  expect(find).not.toHaveBeenCalled();
  await expect(orGone(change, find)).rejects.toThrow('no such persona');
  find.mockResolvedValue('gone');
  expect(await orGone(change, find)).toBe('gone');
});

test('pressing again while the change runs joins it', async () => {
  const { confirm, find } = setUp();
  const { call, calls, answer } = manualCalls<[], string>();
  const both = [confirm('plums', call, find), confirm('plums', call, find), confirm('pears', call, find)];
  // The two "plums" calls share call 0, so "pears" is call 1.
  await answer(0, 'first');
  await answer(1, 'other');
  expect([calls.length, await Promise.all(both)]).toEqual([2, ['first', 'first', 'other']]);
});
