// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { useRequestPart } from '@/components/ui/request/requestSight';
import { type PendingPermission, PermissionRequestCard } from './PermissionRequestCard';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('@/sync/ops/interactions');

const find = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);

/** Draws the request, and waits until the user can answer it. */
async function draw(request: PendingPermission, above?: ReactNode) {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    act(() => root.unmount());
    document.body.replaceChildren();
  });
  await act(async () =>
    root.render(
      <>
        {above}
        <PermissionRequestCard sessionId="a" metadata={null} pendingPermission={request} />
      </>,
    ),
  );
  await act(async () => vi.advanceTimersByTime(1000));
}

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
  await draw({ id: `${tool}:${label}`, tool, arguments: input });
  expect(find('permission-allow')?.textContent).toBe(label);
  await act(async () => find('detail-more')?.click());
  expect(find('permission-allow')?.textContent).toBe('Yes');
});

test("a change that the tool's card shows is not repeated in the request", async () => {
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 100, 40));
  onTestFinished(() => void vi.restoreAllMocks());
  const ToolCard = () => <View ref={useRequestPart('shown', 'card')} />;
  const change = { tool: 'Edit', arguments: { file_path: 'a.ts', old_string: 'b', new_string: 'c' } };
  await draw({ id: 'shown', ...change }, <ToolCard />);
  expect(find('permission-details')?.textContent).toBe('Patha.ts');
  await draw({ id: 'alone', ...change });
  expect(document.querySelectorAll('[data-testid=permission-details]')[1]?.textContent).toContain(
    'new_string',
  );
});
