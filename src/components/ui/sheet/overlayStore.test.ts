import { expect, test, vi } from 'vitest';
import { overlayActive, useOverlayStore } from './overlayStore';

test('overlays are active until the last one closes, and unchanged state notifies nobody', () => {
  const { add, remove } = useOverlayStore.getState();
  add('first');
  add('second');
  const listener = vi.fn();
  const unsubscribe = useOverlayStore.subscribe(listener);
  add('second');
  remove('third');
  expect(listener).not.toHaveBeenCalled();
  unsubscribe();
  remove('first');
  expect(overlayActive()).toBe(true);
  remove('second');
  expect(overlayActive()).toBe(false);
});
