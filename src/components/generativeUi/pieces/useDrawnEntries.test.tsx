// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Copies, useDrawnEntries } from './useDrawnEntries';

vi.hoisted(() => Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const MANY = Array.from({ length: 100 }, (_, index) => index);

function List() {
  return <p>{useDrawnEntries(MANY).length}</p>;
}

test('long lists draw their first entries at once, and then take turns until all are there, in each of many copies', () => {
  const container = document.createElement('div');
  const root = createRoot(container);
  const drawn = () => [...container.querySelectorAll('p')].map((list) => Number(list.textContent));
  const next = () => act(() => void vi.advanceTimersToNextTimer());
  act(() =>
    root.render(
      <>
        <List />
        <List />
      </>,
    ),
  );
  expect(drawn()).toEqual([40, 40]);
  next();
  expect(drawn()).toEqual([80, 40]);
  next();
  expect(drawn()).toEqual([80, 80]);
  next();
  next();
  expect(drawn()).toEqual([100, 100]);

  act(() =>
    root.render(
      <Copies value={200}>
        <List />
      </Copies>,
    ),
  );
  while (vi.getTimerCount() > 0) next();
  expect(drawn()).toEqual([100]);
  act(() => root.unmount());
});
