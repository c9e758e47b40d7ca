// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useGrowingCount } from './useGrowingCount';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const settle = () => {
  for (let step = 0; step < 4; step++) act(() => vi.runAllTimers());
};

test('rows come step by step, also those that a search has left out meanwhile', () => {
  const list = drawHook(() => useGrowingCount(100, 30));
  expect(list.now()).toBe(30);
  settle();
  expect(list.now()).toBe(100);
  list.draw(() => useGrowingCount(2, 30));
  expect(list.now()).toBe(2);
  list.draw(() => useGrowingCount(100, 30));
  expect(list.now()).toBeLessThan(40);
  settle();
  expect(list.now()).toBe(100);
});
