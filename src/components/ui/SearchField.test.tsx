// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { SearchField, type SearchFieldProps } from './SearchField';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const root = createRoot(document.body.appendChild(document.createElement('div')));
const clearButton = () => document.querySelector<HTMLElement>('[data-testid=search-clear]');
const input = () => document.querySelector('input');
afterEach(() => act(() => root.render(null)));

function Search(props: Partial<SearchFieldProps>) {
  const [value, setValue] = useState('kitchen');
  return <SearchField value={value} onChangeText={setValue} testID="search" {...props} />;
}

test('clearing empties the field, leaves the keyboard in it, and takes the button away', () => {
  act(() => root.render(<Search />));
  act(() => clearButton()?.click());
  expect([input()?.value, document.activeElement, clearButton()]).toEqual(['', input(), null]);
});

test('`onClear` replaces the default clearing, which is disabled while the search is running', () => {
  const onClear = vi.fn();
  act(() => root.render(<Search onClear={onClear} />));
  act(() => clearButton()?.click());
  expect([onClear.mock.calls.length, input()?.value]).toEqual([1, 'kitchen']);
  act(() => root.render(<Search loading />));
  expect(clearButton()).toBeNull();
});
