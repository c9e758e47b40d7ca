// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { storage } from '@/sync/store/storage';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import type { ToolViewComponent } from '../toolViewTypes';
import { EditView, EditViewFull, WriteView } from './EditViews';
import { MultiEditView, MultiEditViewFull } from './MultiEditViews';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

let root: ReturnType<typeof createRoot>;
beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
  storage.getState().applySettingsLocal({ showLineNumbersInToolViews: false });
});

/** Each row of text on a line of its own. */
function drawn(View: ToolViewComponent, input: unknown, permission?: ToolCall['permission']): string[] {
  const call = { name: 'tool', input, state: 'completed' as const, result: 'ok', description: null };
  const tool = { ...call, permission, createdAt: 0, startedAt: 0, completedAt: 0 };
  act(() => root.render((<View tool={tool} messages={[]} />) satisfies ReactNode));
  const rows = [...document.querySelectorAll('[dir]')].filter(
    (text) => !text.parentElement?.closest('[dir]'),
  );
  return rows.map((row) => row.textContent ?? '');
}

const edit = {
  old_string: '\n    if (a) {\n        b();\n    }\n',
  new_string: '    if (a) {\n        c();\n    }',
};

test.each([
  ['an edit, without what surrounds it', EditView, edit, ['if (a) {', '····b();', '····c();', '}']],
  [
    'an edit on its own screen',
    EditViewFull,
    edit,
    ['  1   if (a) {', '  2 - ····b();', '  2 + ····c();', '  3   }'],
  ],
  [
    'lines that stay, with their old numbers',
    EditViewFull,
    { old_string: 'b\nc', new_string: 'a\nb\nc' },
    ['  1 + a', '  1   b', '  2   c'],
  ],
  ["an edit that can't be read", EditView, { old_string: 1 }, []],
  ['a deeper indentation', EditView, { old_string: 'a\nb', new_string: '  a\n  b' }, ['a', 'b']],
  ['a written file', WriteView, { content: '\n  a\n' }, ['', '··a']],
  ['a file without contents', WriteView, {}, ['<no contents>']],
  ['several edits', MultiEditView, { edits: [{ new_string: 'a' }, { new_string: 'b' }] }, ['a', 'b']],
  ['no edits', MultiEditView, { edits: [] }, []],
  [
    'several edits on their own screen',
    MultiEditViewFull,
    { edits: [{ new_string: 'a', replace_all: true }, { new_string: 'b' }] },
    ['Edit 1 of 2', 'Replace All', '  1 + a', 'Edit 2 of 2', '  1 + b'],
  ],
])('%s', (_, View, input, rows) => {
  expect(drawn(View, input)).toEqual(rows);
});

test('a change that waits for permission shows its indentation', () => {
  const input = { old_string: 'drop(all)', new_string: '  drop(all)' };
  expect(drawn(EditView, input, { id: 'p', status: 'pending' })).toEqual(['drop(all)', '··drop(all)']);
});

test('line numbers come with the setting', () => {
  storage.getState().applySettingsLocal({ showLineNumbersInToolViews: true });
  expect(drawn(WriteView, { content: 'a' })).toEqual(['  1 + a']);
});
