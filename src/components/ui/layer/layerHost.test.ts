// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { layerHost } from './layerHost';

test('the second click of a double click on a closing dialog does not reach the page below', () => {
  // The animations need a real browser.
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const below = document.body.appendChild(document.createElement('button'));
  const onPress = vi.fn();
  below.addEventListener('click', onPress);
  const click = (target: Element, init: PointerEventInit) =>
    target.dispatchEvent(new PointerEvent('click', { bubbles: true, cancelable: true, ...init }));
  const pressesThrough = (second: PointerEventInit) => {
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
});
