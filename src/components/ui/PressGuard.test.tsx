// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Button } from './Button';
import { PressGuard } from './PressGuard';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));

const root = createRoot(document.body.appendChild(document.createElement('div')));
const answer = vi.fn();
const ask = (question: string) =>
  act(async () =>
    root.render(
      <PressGuard of={question}>
        <Button label="Yes" onPress={answer} testID="yes" />
      </PressGuard>,
    ),
  );
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const yes = () => document.querySelector<HTMLElement>('[data-testid="yes"]');
const moveTo = (y: number, width = 80) => {
  const button = yes();
  if (button) button.getBoundingClientRect = () => new DOMRect(0, y, width, 32);
  // One of the signs by which a browser tells that something moves.
  document.dispatchEvent(new Event('transitionend'));
};
/** Returns whether the press has counted. */
const press = (size = 1) => {
  answer.mockClear();
  const { left = 0, top = 0 } = yes()?.getBoundingClientRect() ?? {};
  const place = { clientX: left + 10, clientY: top + 10 };
  const init = { ...place, width: size, height: size, detail: 1, bubbles: true, cancelable: true };
  act(() => {
    for (const type of ['pointerdown', 'mousedown', 'click'])
      yes()?.dispatchEvent(new PointerEvent(type, init));
  });
  return answer.mock.calls.length === 1;
};

beforeAll(() => void vi.useFakeTimers());
beforeEach(async () => {
  // Each test presses the same place, and the press of the last one would count as the first click of a double click.
  await pass(1000);
  await ask('One?');
});
afterEach(() => act(async () => root.render(null)));

test('a press counts once the button has been there for half a second, for the same request', async () => {
  await pass(300);
  expect(press()).toBe(false);
  await pass(700);
  expect(press()).toBe(true);
  await ask('Two?');
  expect(press()).toBe(false);
  await pass(700);
  expect(press()).toBe(true);
  moveTo(100);
  expect(press()).toBe(false);
  await pass(700);
  expect(press()).toBe(true);
  // It gets a longer label.
  moveTo(100, 140);
  expect(press()).toBe(true);
});

test('whoever clicks in a rhythm answers nothing before a pause', async () => {
  const counted: boolean[] = [];
  for (let count = 0; count < 10; count += 1) {
    counted.push(press());
    await pass(300);
  }
  expect(counted).not.toContain(true);
  await pass(300);
  expect(press()).toBe(true);
});

test('what something has covered is new when it shows again', async () => {
  await pass(1000);
  const cover = vi.spyOn(document, 'elementFromPoint').mockReturnValue(document.createElement('div'));
  document.dispatchEvent(new Event('transitionend'));
  await pass(300);
  cover.mockRestore();
  expect(press()).toBe(false);
  await pass(700);
  expect(press()).toBe(true);
});

test('a screen reader presses at once, and a key after half a second', async () => {
  expect(press(0)).toBe(true);
  act(() => yes()?.click());
  expect(answer).toHaveBeenCalledTimes(2);
  const isHeld = () => {
    const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
    act(() => void yes()?.dispatchEvent(event));
    return event.defaultPrevented;
  };
  expect(isHeld()).toBe(true);
  await pass(700);
  expect(isHeld()).toBe(false);
});
