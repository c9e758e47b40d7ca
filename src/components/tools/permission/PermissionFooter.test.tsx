// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { sessionAllow, sessionDeny } from '@/sync/ops/interactions';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import type { ToolPermission } from '@/sync/transcript/reducer/reducerTypes';
import { PermissionFooter } from './PermissionFooter';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('@/sync/ops/interactions');

const button = (answer: string) =>
  document.querySelector<HTMLElement>(`[data-testid="permission-${answer}"]`);
const press = (answer: string) => act(async () => button(answer)?.click());
const usable = () =>
  [...document.querySelectorAll('[data-testid^="permission-"]')]
    .filter((element) => element.getAttribute('aria-disabled') !== 'true')
    .map((element) => element.getAttribute('data-testid')?.replace('permission-', ''));

async function draw(toolName: string, permission: Partial<ToolPermission> = {}) {
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    act(() => root.unmount());
    document.body.replaceChildren();
  });
  const footer = (
    <PermissionFooter
      permission={{ id: 'p', status: 'pending', ...permission }}
      sessionId="a"
      toolName={toolName}
      toolInput={{ command: 'ls -la' }}
    />
  );
  await act(async () => root.render(footer));
}

beforeEach(() => {
  vi.mocked(sessionAllow).mockReset().mockResolvedValue();
  vi.mocked(sessionDeny).mockReset().mockResolvedValue();
  storage.getState().applySessions([sessionRow()]);
  storage.getState().updateSessionPermissionMode('a', 'default');
});

test.each([
  ['Bash', 'for-tool', ['a', 'p', undefined, ['Bash(ls -la)'], 'approved_for_session'], 'default'],
  ['Grep', 'for-tool', ['a', 'p', undefined, ['Grep'], 'approved_for_session'], 'default'],
  ['Edit', 'all-edits', ['a', 'p', 'acceptEdits'], 'acceptEdits'],
  ['Edit', 'allow', ['a', 'p'], 'default'],
])('%s, answered with "%s", sends %j', async (toolName, answer, sent, mode) => {
  await draw(toolName);
  await press(answer);
  expect(vi.mocked(sessionAllow).mock.calls).toEqual([sent]);
  expect(storage.getState().sessions.get('a')?.permissionMode).toBe(mode);
});

test('one answer is sent at a time, and after a failure any can be given again', async () => {
  let fail = (_: Error) => {};
  vi.mocked(sessionAllow).mockReturnValue(
    new Promise((_, reject) => {
      fail = reject;
    }),
  );
  await draw('Edit');
  await act(async () => {
    button('all-edits')?.click();
    button('refuse')?.click();
  });
  expect(usable()).toEqual([]);
  await act(async () => fail(new Error('Server unavailable')));
  expect(storage.getState().sessions.get('a')?.permissionMode).toBe('default');
  expect(usable()).toEqual(['refuse', 'all-edits', 'allow']);
  expect(document.body.textContent).toContain('unclear whether your answer arrived');
  await press('refuse');
  expect(vi.mocked(sessionDeny).mock.calls).toEqual([['a', 'p', undefined, undefined, 'abort']]);
});

test("a refusal keeps the user's reason", async () => {
  await draw('Edit', { status: 'denied', reason: 'Not before the rain' });
  expect(document.body.textContent).toContain('Not before the rain');
});

test.each<[string, Partial<ToolPermission>, string]>([
  ['Bash', { status: 'canceled' }, 'refuse'],
  ['Edit', { status: 'approved', mode: 'acceptEdits' }, 'all-edits'],
  ['Bash', { status: 'approved', allowedTools: ['Bash(ls -la)'] }, 'for-tool'],
  ['Bash', { status: 'approved', allowedTools: ['Bash(rm)'] }, 'allow'],
  ['Edit', { status: 'approved', allowedTools: ['Edit'] }, 'allow'],
])('%s with the answer %j shows "%s", which sends nothing', async (toolName, permission, answer) => {
  await draw(toolName, permission);
  expect(usable()).toEqual([answer]);
  await press(answer);
  expect([sessionAllow, sessionDeny].flatMap((call) => vi.mocked(call).mock.calls)).toEqual([]);
});
