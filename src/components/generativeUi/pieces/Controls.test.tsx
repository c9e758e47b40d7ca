// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { EntryField } from './Controls';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

function NumberField({ numberOr }: { numberOr: '' | 0 }) {
  const [value, setValue] = useState<string | number>(30);
  return (
    <EntryField place="" label="" placeholder="" value={value} numberOr={numberOr} onChange={setValue} />
  );
}

test.each([
  [[''], 0, '0', '0'],
  [[''], '', '', ''],
  [['', '05'], 0, '5', '5'],
  [['000', '2000'], 0, '2000', '2000'],
  [['0.'], 0, '0.', '0'],
  [['1e5'], 0, '1e5', '15'],
  [['-'], '', '-', ''],
] as const)('a number field with %j (%j without a number) shows %j, and once it is left %j', (...row) => {
  const [texts, numberOr, shown, left] = row;
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  act(() => root.render(<NumberField numberOr={numberOr} />));
  const field = container.querySelector('input') ?? expect.fail('no field');
  act(() => field.focus());
  for (const text of texts) {
    act(() => {
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
      field.dispatchEvent(new Event('input', { bubbles: true }));
    });
  }
  expect(field.value).toBe(shown);
  act(() => field.blur());
  expect(field.value).toBe(left);
  act(() => root.unmount());
});
