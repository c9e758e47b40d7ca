// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Button } from './Button';
import { SeenFirst } from './SeenFirst';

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
      <SeenFirst of={question}>
        <Button label="Yes" onPress={answer} testID="yes" />
      </SeenFirst>,
    ),
  );
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const isShielded = () => document.querySelector('[data-seen-first="waits"]') !== null;
const yes = () => document.querySelector<HTMLElement>('[data-testid="yes"]');

beforeAll(() => void vi.useFakeTimers());
beforeEach(() => void answer.mockClear());
afterEach(() => act(async () => root.render(null)));

test('what appears or changes takes no press until it can have been seen', async () => {
  await ask('One?');
  expect(isShielded()).toBe(true);
  await pass(700);
  expect(isShielded()).toBe(true);
  await pass(300);
  expect(isShielded()).toBe(false);
  await ask('Two?');
  expect(isShielded()).toBe(true);
  await pass(200);
  await ask('One?');
  expect(isShielded()).toBe(true);
});

test('nobody sees anything in a page that is hidden', async () => {
  const show = (visibilityState: DocumentVisibilityState) => {
    Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  await ask('One?');
  show('hidden');
  await pass(5000);
  show('visible');
  await pass(300);
  expect(isShielded()).toBe(true);
  await pass(700);
  expect(isShielded()).toBe(false);
});

const HEIGHT = 32;
/** One of the signs by which a browser tells that something moves. */
const tellMoved = () => document.dispatchEvent(new Event('transitionend'));
const moveTo = (y: number, x = 0, width = 80) => {
  const button = yes();
  if (button) button.getBoundingClientRect = () => new DOMRect(x, y, width, HEIGHT);
  tellMoved();
};
const point = (type: string, y: number, target: Element | null = yes(), pointer = { width: 1, height: 1 }) =>
  target?.dispatchEvent(
    new PointerEvent(type, {
      ...pointer,
      detail: 1,
      clientX: 40,
      clientY: y,
      bubbles: true,
      cancelable: true,
    }),
  );
const pressAt = (y: number, pointer?: { width: number; height: number }) =>
  act(() => {
    for (const type of ['pointerdown', 'pointerup', 'click']) point(type, y, yes(), pointer);
  });
/** Asks, and waits until the buttons, which are at the top, have been seen. */
const askAndWait = async () => {
  // Away from where another test has left it.
  point('pointermove', 900, document.body);
  await ask('One?');
  moveTo(0);
  await pass(1500);
};

test('the eye follows what moves line by line, but not what jumps under the pointer', async () => {
  await askAndWait();
  for (const y of [26, 52, 78]) {
    moveTo(y);
    await pass(350);
    pressAt(y + 16);
  }
  expect(answer).toHaveBeenCalledTimes(3);

  moveTo(400);
  await pass(300);
  pressAt(416);
  expect(answer).toHaveBeenCalledTimes(3);
  expect(isShielded()).toBe(true);
  await pass(1000);
  pressAt(416);
  expect(answer).toHaveBeenCalledTimes(4);
});

test('a list that moves them for a moment, until it follows its end, costs no press', async () => {
  await askAndWait();
  moveTo(60);
  await pass(100);
  moveTo(0);
  await pass(100);
  pressAt(16);
  moveTo(60);
  pressAt(16);
  expect(answer).toHaveBeenCalledTimes(2);
});

test('buttons are hardly measured while nothing on the page moves', async () => {
  await askAndWait();
  await pass(600);
  const measuring = vi.spyOn(document, 'elementFromPoint');
  onTestFinished(() => measuring.mockRestore());
  await pass(1000);
  const whileStill = measuring.mock.calls.length;
  tellMoved();
  await pass(400);
  expect(whileStill).toBeLessThan(3);
  expect(measuring.mock.calls.length - whileStill).toBeGreaterThan(2);
});

test('a button that gets a shorter label takes a press where it has been before', async () => {
  await askAndWait();
  moveTo(0, -200, 280);
  await pass(1500);
  moveTo(0);
  await pass(150);
  pressAt(16);
  expect(answer).toHaveBeenCalledOnce();
});

test('whoever scrolls waits for the buttons, which soon take a press', async () => {
  await askAndWait();
  document.dispatchEvent(new Event('wheel'));
  moveTo(400);
  await pass(400);
  pressAt(416);
  expect(answer).toHaveBeenCalledTimes(1);
});

test.each([
  ['the pointer rests where a button creeps', [120, 96, 72], 300],
  ['something else has covered them', [0], 600],
])('a press is not taken while %s', async (what, places, passedMs) => {
  await askAndWait();
  const cover = vi.spyOn(document, 'elementFromPoint');
  if (what.startsWith('something')) cover.mockReturnValue(document.body);
  point('pointermove', 80, document.body);
  for (const y of places) {
    moveTo(y);
    await pass(passedMs);
  }
  cover.mockRestore();
  tellMoved();
  await pass(100);
  const y = places.at(-1) === 0 ? 16 : 80;
  pressAt(y);
  expect(answer).not.toHaveBeenCalled();
  await pass(1000);
  pressAt(y);
  expect(answer).toHaveBeenCalledOnce();
});

test('a click on a window in the background counts, and one that follows the return to it does not', async () => {
  await askAndWait();
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  const leaveAndReturn = () => {
    window.dispatchEvent(new Event('blur'));
    window.dispatchEvent(new Event('focus'));
  };
  leaveAndReturn();
  pressAt(16);
  expect(answer).toHaveBeenCalledOnce();
  leaveAndReturn();
  await pass(200);
  pressAt(16);
  expect(answer).toHaveBeenCalledOnce();
  hasFocus.mockRestore();
});

test('the pointer of a screen reader has no size, and never waits', async () => {
  await ask('One?');
  pressAt(16);
  expect(answer).not.toHaveBeenCalled();
  pressAt(16, { width: 0, height: 0 });
  expect(answer).toHaveBeenCalledOnce();
});

test('a key waits unless it has moved the focus there, and a screen reader never does', async () => {
  const press = (key: string) => {
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    act(() => void document.activeElement?.dispatchEvent(event));
    return event.defaultPrevented;
  };
  const focus = () => act(() => yes()?.focus());
  await ask('One?');
  focus();
  expect(press('Enter')).toBe(true);
  yes()?.click();
  expect(answer).toHaveBeenCalledOnce();

  act(() => yes()?.blur());
  press('Tab');
  focus();
  expect(press('Enter')).toBe(false);
});
