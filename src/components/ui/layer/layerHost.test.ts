// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { layerHost } from './layerHost';

test('the second click of a double click reaches no other layer than the first', () => {
  // The animations need a real browser.
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const below = document.body.appendChild(document.createElement('button'));
  const onPress = vi.fn();
  below.addEventListener('click', onPress);
  const click = (target: Element, init: PointerEventInit) =>
    target.dispatchEvent(new PointerEvent('click', { bubbles: true, cancelable: true, ...init }));
  let places = 0;
  const pressesThrough = (how: PointerEventInit) => {
    const second = { ...how, clientX: ++places * 100 };
    const dialog = layerHost().appendChild(document.createElement('div'));
    click(dialog, { ...second, detail: 1 });
    layerHost().removeChild(dialog);
    onPress.mockClear();
    click(below, second);
    return onPress.mock.calls.length > 0;
  };

  expect(pressesThrough({ pointerType: 'mouse', detail: 2 })).toBe(false);
  // Somebody who works fast.
  expect(pressesThrough({ pointerType: 'mouse', detail: 1 })).toBe(true);
  // The browser has stopped counting the taps of a finger.
  expect(pressesThrough({ pointerType: 'touch', detail: 1 })).toBe(false);

  click(document.body, { detail: 1 });
  const opened = layerHost().appendChild(document.createElement('div'));
  const onBackdrop = vi.fn();
  opened.addEventListener('click', onBackdrop);
  click(opened, { detail: 2 });
  expect(onBackdrop).not.toHaveBeenCalled();
  click(opened, { detail: 1 });
  expect(onBackdrop).toHaveBeenCalled();
});
