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
      <PressGuard request={question} testID="guard">
        <Button label="Yes" onPress={answer} testID="yes" />
      </PressGuard>,
    ),
  );
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const find = (testId: string) => document.querySelector<HTMLElement>(`[data-testid="${testId}"]`);
const moveTo = (y: number) => {
  const guard = find('guard');
  if (guard) guard.getBoundingClientRect = () => new DOMRect(0, y, 80, 32);
};
/** Returns whether the press has counted. */
const press = ({ at = performance.now(), types = ['pointerdown', 'mousedown', 'click'] } = {}) => {
  answer.mockClear();
  act(() => {
    for (const type of types) {
      const event = new PointerEvent(type, { detail: 1, bubbles: true, cancelable: true });
      Object.defineProperty(event, 'timeStamp', { value: at });
      find('yes')?.dispatchEvent(event);
    }
  });
  return answer.mock.calls.length === 1;
};
const isEnterHeld = () => {
  const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
  act(() => void find('yes')?.dispatchEvent(event));
  return event.defaultPrevented;
};

beforeAll(() => void vi.useFakeTimers());
beforeEach(async () => {
  answer.mockClear();
  await ask('One?');
});
afterEach(() => act(async () => root.render(null)));

test('a press counts once the button has been there for half a second, for the same request', async () => {
  await pass(300);
  expect(press()).toBe(false);
  await pass(600);
  expect(press()).toBe(true);
  await ask('Two?');
  expect(press()).toBe(false);
  await pass(600);
  expect(press()).toBe(true);
  moveTo(100);
  expect(press()).toBe(false);
  await pass(200);
  expect(press()).toBe(false);
  await pass(600);
  expect(press()).toBe(true);
});

test('a press that began before the request was there does not count, however late it arrives', async () => {
  const at = performance.now();
  await pass(600);
  expect(press({ types: ['click'] })).toBe(false);
  expect(press({ at })).toBe(false);
});

test('whoever clicks in a rhythm answers nothing before a pause, but is refused for two seconds at most', async () => {
  const counted: boolean[] = [];
  for (let count = 0; count < 8; count += 1) {
    counted.push(press());
    await pass(300);
  }
  expect(counted).toEqual([...Array(7).fill(false), true]);
});

test('a press counts after two seconds on a page that never stops moving', async () => {
  for (let y = 100; y < 2300; y += 100) {
    moveTo(y);
    await pass(100);
    if (y === 1100) expect(press()).toBe(false);
  }
  expect(press()).toBe(true);
});

test('a request that came while the page was hidden is new to whoever returns', async () => {
  // Browsers draw no frames then.
  const frames = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0);
  await ask('Three?');
  await pass(10_000);
  const drawn = frames.mock.calls.map(([draw]) => draw);
  frames.mockRestore();
  for (const draw of drawn) draw(performance.now());
  await pass(100);
  expect(isEnterHeld()).toBe(true);
  expect(press()).toBe(false);
  await pass(600);
  expect(press()).toBe(true);
});

test('a screen reader presses at once, and a key after half a second', async () => {
  act(() => find('yes')?.click());
  expect(answer).toHaveBeenCalledOnce();
  expect(isEnterHeld()).toBe(true);
  await pass(600);
  expect(isEnterHeld()).toBe(false);
});
