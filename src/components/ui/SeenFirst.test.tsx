// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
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
const isShielded = () => document.querySelector('[data-testid="seen-first"]') !== null;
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

const moveTo = (y: number) => {
  const row = yes()?.parentElement;
  if (row) row.getBoundingClientRect = () => new DOMRect(0, y);
};
const press = () =>
  act(() => {
    for (const type of ['pointerdown', 'pointerup', 'click']) {
      const Kind = type === 'click' ? MouseEvent : PointerEvent;
      yes()?.dispatchEvent(new Kind(type, { detail: 1, bubbles: true, cancelable: true }));
    }
  });

test('the eye follows what moves line by line, but not what jumps under the pointer', async () => {
  await ask('One?');
  moveTo(0);
  await pass(1000);
  for (const y of [26, 52, 78]) {
    moveTo(y);
    press();
    await pass(600);
  }
  expect(answer).toHaveBeenCalledTimes(3);

  moveTo(400);
  press();
  expect(answer).toHaveBeenCalledTimes(3);
  expect(isShielded()).toBe(true);
  await pass(1000);
  press();
  expect(answer).toHaveBeenCalledTimes(4);
});

test('whoever scrolls waits for the buttons, which soon take a press', async () => {
  await ask('One?');
  moveTo(0);
  await pass(1000);
  document.dispatchEvent(new Event('wheel'));
  moveTo(400);
  await pass(400);
  press();
  expect(answer).toHaveBeenCalledTimes(1);
});

test('whoever goes on pressing at one place has not looked what is there now', async () => {
  await ask('One?');
  moveTo(0);
  await pass(1000);
  document.body.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }));
  await pass(300);
  press();
  await pass(600);
  press();
  expect(answer).not.toHaveBeenCalled();
  await pass(1000);
  press();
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
