// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showActionToast, showToast } from './toast';
import { dismissToast, useCurrentToast } from './toastPresenter';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('a new toast replaces the previous one, and is shown for its full duration', () => {
  let shown: ReturnType<typeof useCurrentToast> = null;
  function Host() {
    shown = useCurrentToast();
    return null;
  }
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Host />));
  const after = (ms: number) => {
    act(() => vi.advanceTimersByTime(ms));
    return shown?.title;
  };

  act(() => showToast({ title: 'Copied' }));
  expect(shown).toMatchObject({ type: 'success', position: 'top' });
  expect(after(3000)).toBe('Copied');
  act(() => showActionToast({ title: 'Disk full' }));
  expect(shown).toMatchObject({ type: 'action', icon: 'warning-outline', position: 'top' });
  expect([after(7999), after(1)]).toEqual(['Disk full', undefined]);

  act(() => showToast({ title: 'Saved' }));
  act(dismissToast);
  expect([after(0), vi.getTimerCount()]).toEqual([undefined, 0]);
  act(() => root.unmount());
});
