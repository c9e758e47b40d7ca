// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Pressable } from 'react-native';
import { expect, test, vi } from 'vitest';

vi.hoisted(() => Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true }));

/** These listeners keep the event that began the hover alive, and with it the screen that the pointer came from. */
test('the listeners of a hover are removed when the pointer leaves', () => {
  const root = createRoot(document.body);
  act(() => root.render(<Pressable testID="hovered" />));
  const element = document.querySelector('[data-testid=hovered]');
  if (!element) throw new Error('Not drawn');
  const added = vi.spyOn(element, 'addEventListener');
  const removed = vi.spyOn(element, 'removeEventListener');
  const point = (type: string) =>
    act(() => element.dispatchEvent(new PointerEvent(type, { pointerType: 'mouse' })));

  point('pointerenter');
  const listeners = added.mock.calls.map(([, listener]) => listener);
  expect(listeners).toHaveLength(3);
  point('pointerleave');
  expect(removed.mock.calls.map(([, listener]) => listener)).toEqual(expect.arrayContaining(listeners));
  act(() => root.unmount());
});
