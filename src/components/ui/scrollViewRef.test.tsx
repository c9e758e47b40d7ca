// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { ScrollView } from 'react-native';
import { expect, test, vi } from 'vitest';

vi.hoisted(() => Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true }));

/** The style runtime gives every render a ref of its own, and holds an element until that ref hears of its end. */
test('the ref that was given a scroll view is told when it goes, though others came after it', () => {
  const root = createRoot(document.createElement('div'));
  const first = vi.fn<(view: ScrollView | null) => void>();
  act(() => root.render(<ScrollView ref={first} />));
  expect(first).toHaveBeenLastCalledWith(expect.any(HTMLElement));
  act(() => root.render(<ScrollView ref={() => {}} />));
  act(() => root.unmount());
  expect(first).toHaveBeenLastCalledWith(null);
});
