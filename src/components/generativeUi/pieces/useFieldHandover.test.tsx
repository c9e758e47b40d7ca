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

function Form({ drawing }: { drawing: number }) {
  const [litres, setLitres] = useState<string | number>(0);
  const [name, setName] = useState<string | number>('bed');
  return (
    <div key={drawing}>
      <EntryField
        place="litres"
        label="litres"
        placeholder=""
        value={litres}
        numberOr={0}
        onChange={setLitres}
      />
      <EntryField place="name" label="name" placeholder="" value={name} onChange={setName} />
    </div>
  );
}

test('the focused field keeps its focus, its cursor and an incomplete number when its form is mounted again', () => {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  const draw = (drawing: number) => act(() => root.render(<Form drawing={drawing} />));
  const field = (label: string) => {
    const found = container.querySelector(`[aria-label=${label}]`);
    return found instanceof HTMLInputElement ? found : expect.fail(`no field ${label}`);
  };
  draw(1);
  const old = field('litres');
  act(() => {
    old.focus();
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(old, '1.');
    old.dispatchEvent(new Event('input', { bubbles: true }));
  });
  draw(2);
  expect(field('litres')).not.toBe(old);
  expect(document.activeElement).toBe(field('litres'));
  expect(field('litres').value).toBe('1.');

  act(() => field('name').focus());
  field('name').setSelectionRange(1, 2);
  draw(3);
  expect(document.activeElement).toBe(field('name'));
  expect([field('name').selectionStart, field('name').selectionEnd]).toEqual([1, 2]);

  act(() => field('name').blur());
  draw(4);
  expect(document.activeElement).toBe(document.body);
  act(() => root.unmount());
});
