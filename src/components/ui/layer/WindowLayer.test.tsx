// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { WindowLayer } from './WindowLayer';

vi.hoisted(() => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

test('a field gets a focus event when it regains the focus, even if a second dialog replaced the first', async () => {
  const listener = vi.fn();
  let open: (dialog: string | null) => void = () => {};
  function Page() {
    const [dialog, setDialog] = useState<string | null>(null);
    open = setDialog;
    return (
      <>
        <input onFocus={() => listener('focus')} onBlur={() => listener('blur')} />
        {dialog && (
          <WindowLayer key={dialog} visible onRequestClose={() => {}}>
            <button type="button">{dialog}</button>
          </WindowLayer>
        )}
      </>
    );
  }
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => root.render(<Page />));
  const field = document.querySelector('input');
  act(() => field?.focus());
  for (const dialog of ['models', 'efforts', null]) await act(async () => open(dialog));
  expect(document.activeElement).toBe(field);
  expect(listener).toHaveBeenLastCalledWith('focus');
});
