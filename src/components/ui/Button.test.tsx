// @vitest-environment happy-dom
import { act, type ReactNode, useRef } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { useFocusVisible } from '@/hooks/useFocusVisible';
import { Modal } from '@/modal/modalManager';
import { Button } from './Button';
import { PlainPressable } from './PlainPressable';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

let root: ReturnType<typeof createRoot>;
const draw = (element: ReactNode) => act(() => root.render(element));
const button = () => document.querySelector<HTMLElement>('[role=button]') ?? expect.fail('no button');
const busy = () => button().getAttribute('aria-busy') === 'true';
const press = () => act(async () => button().click());

beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
});

test('an action keeps the button busy until it settles, and the button keeps its label meanwhile', async () => {
  let finish = () => {};
  const action = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  draw(<Button label="Save" action={action} />);
  await press();
  await press();
  expect(action).toHaveBeenCalledOnce();
  expect([busy(), button().getAttribute('aria-label')]).toEqual([true, 'Save']);
  // A browser takes the focus from a button with `disabled`.
  expect([button().getAttribute('aria-disabled'), button().hasAttribute('disabled')]).toEqual([
    'true',
    false,
  ]);
  await act(async () => finish());
  expect([busy(), button().textContent]).toEqual([false, 'Save']);
});

test.each([
  ['fails', () => Promise.reject(new Error('no'))],
  ['is refused', async () => ({ success: false, error: 'no' })],
  [
    'throws before it has a promise',
    () => {
      throw new Error('no');
    },
  ],
])('an action that %s shows the failure and does not stay busy', async (_how, action) => {
  const alert = vi.spyOn(Modal, 'alert').mockClear();
  draw(<Button label="Save" action={action} />);
  await press();
  expect([alert.mock.calls, busy()]).toEqual([[['Error', 'no']], false]);
});

test.each(['button', 'radio'] as const)(
  'screen readers hear that a %s is disabled, until it is not',
  (role) => {
    const state = (disabled: boolean) => {
      draw(<PlainPressable role={role} disabled={disabled} onPress={() => {}} />);
      return document.querySelector('[role]')?.getAttribute('aria-disabled');
    };
    expect([state(true), state(false), state(true)]).toEqual(['true', null, 'true']);
  },
);

test('a held Enter presses the button, which keeps the focus, only once', () => {
  draw(<Button label="Pause" />);
  // Without its default action, the browser presses nothing.
  const isPress = (repeat: boolean) => {
    const event = new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true });
    act(() => void button().dispatchEvent(event));
    return !event.defaultPrevented;
  };
  expect([isPress(false), isPress(true)]).toEqual([true, false]);
});

test('`onPress` takes precedence over `action`, and `loading` alone decides whether the button is busy', async () => {
  const [onPress, action] = [vi.fn(), vi.fn(() => new Promise(() => {}))];
  draw(<Button label="Go" onPress={onPress} action={action} />);
  await press();
  expect([onPress.mock.calls.length, action.mock.calls.length]).toEqual([1, 0]);
  draw(<Button label="Go" loading={false} action={action} />);
  await press();
  await press();
  expect([action.mock.calls.length, busy()]).toEqual([2, false]);
});

test('only focus from the keyboard is visible', () => {
  function Field() {
    const element = useRef<HTMLInputElement>(null);
    return <input ref={element} data-ring={useFocusVisible(element, true)} />;
  }
  draw(<Field />);
  const field = document.querySelector('input') ?? expect.fail('no field');
  const after = (type: 'keydown' | 'pointerdown', then?: () => void) => {
    act(() => {
      field.dispatchEvent(new Event(type, { bubbles: true }));
      then?.();
    });
    return field.dataset.ring;
  };
  expect(after('pointerdown', () => field.focus())).toBe('false');
  expect(after('keydown', () => field.blur())).toBe('false');
  expect(after('keydown', () => field.focus())).toBe('true');
  expect(after('pointerdown')).toBe('false');
});
