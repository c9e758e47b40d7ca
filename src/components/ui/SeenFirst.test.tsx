// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Button } from './Button';
import { SeenFirst } from './SeenFirst';
import { noteOwnScroll } from './watchSeen';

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

beforeEach(() => {
  vi.useFakeTimers();
  answer.mockClear();
});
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

test('a press on what has just moved is not meant for it, but scrolling is no move, unless the app does it by itself', async () => {
  await ask('One?');
  await pass(1000);
  const row = yes()?.parentElement;
  if (!row) throw new Error('No row');
  const click = () =>
    act(() => void yes()?.dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true })));
  const moveTo = (y: number) => {
    row.getBoundingClientRect = () => new DOMRect(0, y);
  };
  row.scrollTop = 40;
  moveTo(40);
  click();
  expect(answer).toHaveBeenCalledTimes(1);
  await pass(1000);
  // A list that follows its end.
  noteOwnScroll();
  row.scrollTop = 80;
  moveTo(80);
  click();
  expect(answer).toHaveBeenCalledTimes(1);
  await pass(200);
  expect(isShielded()).toBe(true);
  await pass(500);
  expect(isShielded()).toBe(false);
  click();
  expect(answer).toHaveBeenCalledTimes(2);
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
