// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { getToolViewComponent } from '../toolViewRegistry';
import { PermissionRequestCard } from './PermissionRequestCard';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('@/sync/ops/interactions');

const lines = Array.from({ length: 50 }, (_, line) => `line ${line};`).join('\n');
const change = { file_path: 'a.ts', old_string: 'before', new_string: lines };

test.each([
  ['a command', 'Bash', { command: lines }, 'Commandline 0;'],
  ['a changed file as a diff', 'Edit', change, 'Patha.tsbeforeline 0;'],
  ['a new file', 'Write', { file_path: 'a', content: lines }, 'Pathaline 0;'],
  ['a change that no diff can show', 'Edit', { ...change, old_string: 5 }, 'old_string5new_stringline 0;'],
  ['the input of an unknown tool', 'mcp__files__sync', { text: lines }, 'textline 0;'],
])('the request shows all of %s', async (_, tool, input, start) => {
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () =>
    root.render(
      <PermissionRequestCard
        sessionId="a"
        metadata={null}
        pendingPermission={{ id: 'r', tool, arguments: input }}
      />,
    ),
  );
  await act(async () => void (await getToolViewComponent(tool)?.load()));
  expect(page.textContent).toContain(start);
  expect(page.textContent).toContain('line 49;');
});
