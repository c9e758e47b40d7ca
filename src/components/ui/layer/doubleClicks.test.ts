// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { afterFrame } from '@/utils/afterFrame';
import './doubleClicks';

const click = (target: Element, init: PointerEventInit) =>
  target.dispatchEvent(new PointerEvent('click', { bubbles: true, cancelable: true, ...init }));
const addButton = () => {
  const button = document.body.appendChild(document.createElement('button'));
  const onPress = vi.fn();
  button.addEventListener('click', onPress);
  return { button, onPress };
};

test.each([
  ['the second of a double click', { detail: 2 }, false],
  [
    'a finger again, whose clicks the browser has stopped counting',
    { detail: 1, pointerType: 'touch' },
    false,
  ],
  ['somebody who works fast, in another place', { detail: 1, clientX: 10 }, true],
  ['a key', { detail: 0 }, true],
])('a button that the first click has shown is pressed by %s: %#', (_, second, isPressed) => {
  click(addButton().button, { detail: 1 });
  const { button, onPress } = addButton();
  click(button, second);
  expect(onPress).toHaveBeenCalledTimes(isPressed ? 1 : 0);
  onPress.mockClear();
  click(button, { detail: 3 });
  expect(onPress).toHaveBeenCalledOnce();
});

test('a finger that ticks row after row, each of which moves up, presses them all', async () => {
  const finger = { detail: 1, pointerType: 'touch' };
  click(addButton().button, finger);
  await new Promise<void>(afterFrame);
  const { button, onPress } = addButton();
  const time = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(performance.now() + 350);
  click(button, { ...finger, detail: 2 });
  time.mockRestore();
  expect(onPress).toHaveBeenCalledOnce();
});

test.each([
  ['any other button', null, 'mouse', 2, 2],
  ['any other button', null, 'touch', 2, 2],
  ['a button that sends', 'press', 'mouse', 2, 1],
  ['a button that sends', 'press', 'touch', 1, 1],
])('%s (%s), double-clicked by %s (counted as %i), is pressed %i times', (...row) => {
  const [, once, pointerType, detail, presses] = row;
  document.dispatchEvent(new Event('contextmenu'));
  const { button, onPress } = addButton();
  if (once) button.setAttribute('data-once', once);
  click(button, { detail: 1, pointerType });
  click(button, { detail, pointerType });
  expect(onPress).toHaveBeenCalledTimes(presses);
});
