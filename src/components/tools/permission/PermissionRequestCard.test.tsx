// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { PermissionRequestCard } from './PermissionRequestCard';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('@/sync/ops/interactions');

const lines = Array.from({ length: 50 }, (_, line) => `line ${line}`).join('\n');

test.each([
  ['Bash', { command: 'ls' }, 'Yes'],
  ['Bash', { command: lines }, 'Yes (38 lines not shown)'],
  ['Bash', { command: `ls${' '.repeat(900)}; rm -rf ~` }, 'Yes (4 lines not shown)'],
  ['fetch', { url: `https://seeds.example/?text=${'a'.repeat(300)}` }, 'Yes'],
  // The conversation may lack the card that shows the file.
  ['Write', { file_path: 'a', content: lines }, 'Yes (50 lines not shown)'],
  ['mcp__files__sync', { text: lines }, 'Yes (38 lines not shown)'],
])('%s: what is folded of the request stands on "Yes", until it is shown', async (tool, input, label) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    act(() => root.unmount());
    document.body.replaceChildren();
  });
  const request = { id: `${tool}:${label}`, tool, arguments: input };
  const find = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);
  await act(async () =>
    root.render(<PermissionRequestCard sessionId="a" metadata={null} pendingPermission={request} />),
  );
  await act(async () => vi.advanceTimersByTime(1000));
  expect(find('permission-allow')?.textContent).toBe(label);
  await act(async () => find('detail-more')?.click());
  expect(find('permission-allow')?.textContent).toBe('Yes');
});
