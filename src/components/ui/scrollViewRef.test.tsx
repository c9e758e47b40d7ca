// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { ScrollView } from 'react-native';
import { expect, test, vi } from 'vitest';

vi.hoisted(() => Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true }));

/** The style runtime creates a new ref for every render, and keeps an element until that ref is called with null. */
test('the ref that received a scroll view is called with null when it unmounts, even after the ref has changed', () => {
  const root = createRoot(document.createElement('div'));
  const first = vi.fn<(view: ScrollView | null) => void>();
  act(() => root.render(<ScrollView ref={first} />));
  expect(first).toHaveBeenLastCalledWith(expect.any(HTMLElement));
  act(() => root.render(<ScrollView ref={() => {}} />));
  act(() => root.unmount());
  expect(first).toHaveBeenLastCalledWith(null);
});
