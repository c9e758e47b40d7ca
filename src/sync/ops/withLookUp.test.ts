import { expect, test, vi } from 'vitest';
import { failedCallError, UnansweredChange } from '@/utils/rpcError';
import { noteAccountChange } from '../server/captureAccount';
import { withLookUp } from './withLookUp';

vi.mock('@/utils/pause', () => ({ pause: async () => {} }));

const lost = new UnansweredChange(failedCallError('operation has timed out'));
const refused = new Error('no');

test.each([
  ['a lost answer is looked up until the effect shows', lost, [null, new Error('away'), 'late'], 'late', 3],
  ['an effect that never shows stays unknown', lost, [null, null, null], lost, 3],
  ['a refusal is not looked up', refused, [], refused, 0],
])('%s', async (_, failure, looks, outcome, times) => {
  const change = vi.fn(() => Promise.reject<string>(failure));
  const find = vi.fn(async () => {
    const found = looks[find.mock.calls.length - 1];
    if (found instanceof Error) throw found;
    return found;
  });
  expect(await withLookUp(change, find).catch((error: unknown) => error)).toBe(outcome);
  expect([change, find].map(({ mock }) => mock.calls.length)).toEqual([1, times]);
});

test('nothing is looked up for the next account', async () => {
  const find = vi.fn(async () => 'theirs');
  const change = async () => {
    noteAccountChange();
    throw lost;
  };
  await expect(withLookUp(change, find)).rejects.toBe(lost);
  expect(find).not.toHaveBeenCalled();
});
