// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import type { ContextMenuOptions } from '@/components/ui/menu/contextMenu';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { response, thread } from '@/sync/tasks/workItems.fixture';
import { ThreadRow } from './ThreadRow';

const renamed = vi.hoisted((): string[] => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return [];
});
vi.mock('expo-router', () => ({ router: {}, useIsFocused: () => true }));
vi.mock('@/sync/ops/sessionEdits', () => ({
  machineSetSessionName: async (_id: string, name: string) => void renamed.push(name),
}));
vi.mock('@/sync/personas/wobbaRefresh', () => ({ refreshWobbaThreads: async () => [] }));

test.each([
  ['a new name', ' Plant trees ', 'Enter', ['Plant trees']],
  ['the same name', 'Plant', 'Enter', []],
  ['blanks', '  ', 'Enter', []],
  ['a name that is given up', 'Plant trees', 'Escape', []],
])('a thread is renamed in place, once: %s', async (_name, draft, key, expected) => {
  renamed.length = 0;
  const place = document.body.appendChild(document.createElement('div'));
  const root = createRoot(place);
  const [made] = response({
    unlinked: { threads: [thread('t', 'running', { title: 'Plant' })], cards: [] },
  }).unlinked.threads;
  if (!made) throw new Error('no thread');
  await act(async () =>
    root.render(<ThreadRow thread={made} wobbaId="w" machineId="m" names={new Map()} onOpen={() => {}} />),
  );

  let menu: ContextMenuOptions | undefined;
  ContextMenu.setFunctions(
    (options) => {
      menu = options;
    },
    () => {},
  );
  const row = place.querySelector('[data-testid="progress-thread-t"]');
  act(() => void row?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true })));
  const rename = menu?.entries.find((entry) => entry.key === 'rename');
  await act(async () => void (rename && 'onSelect' in rename && rename.onSelect()));

  const field = place.querySelector('input') ?? expect.fail('no field');
  await act(async () => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, draft);
    field.dispatchEvent(new Event('input', { bubbles: true }));
  });
  await act(async () => {
    field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    // The field may lose the focus before it is unmounted.
    field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
  });
  expect(renamed).toEqual(expected);
  expect(place.querySelector('input')).toBeNull();
  act(() => root.unmount());
});
