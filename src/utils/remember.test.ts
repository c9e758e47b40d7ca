import { expect, test, vi } from 'vitest';
import { rememberLast } from './remember';

test('derives again only for other arguments, and keeps a value that is equal', () => {
  const derive = vi.fn((list: readonly number[], least: number) => list.filter((one) => one >= least));
  const select = rememberLast(derive);
  const list = [1, 2, 3];

  const first = select(list, 2);
  expect(select(list, 2)).toBe(first);
  expect(derive).toHaveBeenCalledTimes(1);

  // The list is a new one, so `derive` runs again; its result `[2, 3]` equals the last, and the
  // earlier array is returned.
  expect(select([2, 3], 2)).toBe(first);
  expect(select(list, 3)).toEqual([3]);
});
