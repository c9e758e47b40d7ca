// @vitest-environment happy-dom
import { act, createRef, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { MultiTextInput, type MultiTextInputHandle, type MultiTextInputProps } from './MultiTextInput';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const root = createRoot(document.body.appendChild(document.createElement('div')));
const field = () => document.querySelector('textarea') ?? expect.fail('no field');
afterEach(() => act(() => root.render(null)));

function draw(props: Partial<MultiTextInputProps>) {
  const Field = () => {
    const [value, setValue] = useState('two beans');
    return <MultiTextInput value={value} onChangeText={setValue} {...props} />;
  };
  act(() => root.render(<Field />));
}

/** Returns whether the key is left to the browser. */
function press(key: string, detail: KeyboardEventInit = {}): boolean {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...detail });
  act(() => void field().dispatchEvent(event));
  return !event.defaultPrevented;
}

test('a handled key has no default action, and keys of an input method are not reported', () => {
  const onKeyPress = vi.fn(({ key }) => key === 'Enter');
  draw({ onKeyPress });
  expect([press('Enter', { ctrlKey: true }), press('Tab')]).toEqual([false, true]);
  expect([press('a'), press('Enter', { isComposing: true }), press('Enter', { keyCode: 229 })]).not.toContain(
    false,
  );
  expect(onKeyPress.mock.calls.map(([{ key, ctrlKey }]) => [key, ctrlKey])).toEqual([
    ['Enter', true],
    ['Tab', false],
  ]);
});

test.each([
  ['two beans\n', 'two beans'],
  ['two\n beans', 'two beans'],
  ['two beansn', 'two beansn'],
])('after a handled Enter, %j results in %j', (typed, expected) => {
  draw({ onKeyPress: () => true });
  press('Enter');
  // The key belongs to an input method, so the handler doesn't get it.
  press('Process', { keyCode: 229 });
  act(() => {
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')?.set?.call(field(), typed);
    field().dispatchEvent(new Event('input', { bubbles: true }));
  });
  expect(field().value).toBe(expected);
});

test('text and cursor are set together, and reported together', () => {
  const [ref, onStateChange] = [createRef<MultiTextInputHandle>(), vi.fn()];
  draw({ ref, onStateChange });
  const selection = { start: 4, end: 4 };
  act(() => ref.current?.setTextAndSelection('ten beans', selection));
  expect([field().value, field().selectionStart]).toEqual(['ten beans', 4]);
  expect(onStateChange.mock.lastCall).toEqual([{ text: 'ten beans', selection }]);
});

test('a read-only field takes no focus', () => {
  const ref = createRef<MultiTextInputHandle>();
  draw({ ref, editable: false });
  act(() => ref.current?.focus());
  expect(document.activeElement).not.toBe(field());
  draw({ ref });
  act(() => ref.current?.focus());
  expect([document.activeElement, field().selectionStart]).toEqual([field(), 'two beans'.length]);
});
