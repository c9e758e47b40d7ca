// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { AuthProvider } from '@/auth/AuthContext';
import { credentialsOf } from '@/auth/credentials.fixture';
import { buildVariant } from '@/config/buildVariant';
import { LlmProfileSchema } from '@/sync/models/llmProfile';
import { LlmProfileList, type LlmProfileListProps } from './LlmProfileList';

const { fetchBalanceStatus, refreshMachineSnapshot } = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return { fetchBalanceStatus: vi.fn(), refreshMachineSnapshot: vi.fn() };
});
// The package's main file works only on phones.
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
vi.mock('expo-router', () => ({}));
vi.mock('@/sync/api/apiBalance', () => ({ fetchBalanceStatus }));
vi.mock('@/sync/engine/machineSnapshot', () => ({ refreshMachineSnapshot }));

const model = (id: string, fields: object = {}) =>
  LlmProfileSchema.parse({ id, chat: { model: id }, ...fields });
const subscription = model('sub-claude:a');

async function show(props: LlmProfileListProps, credentials = credentialsOf('ada')) {
  const place = document.createElement('div');
  const root = createRoot(place);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () =>
    root.render(
      <AuthProvider initialCredentials={credentials} initialLocalMode={false}>
        <LlmProfileList {...props} />
      </AuthProvider>,
    ),
  );
  const find = (id: string) => place.querySelector<HTMLElement>(`[data-testid="${id}"]`);
  return {
    place,
    textOf: (id: string) => find(id)?.textContent,
    press: (id: string) => act(async () => find(id)?.click()),
  };
}

const CONNECT = 'profile-picker-connect-chatgpt';
const QUOTA_NOTICE = 'profile-picker-quota-error';

test('without a machine the list says why no quota is known, and offers no subscription', async () => {
  const issue = { kind: 'declared-model-missing', edition: 'standard', field: 'f', detail: '' } as const;
  const list = await show({ machineId: null, models: [subscription], catalogIssues: [issue] });
  expect(list.textOf(QUOTA_NOTICE)).toContain('not determined yet');
  expect(list.textOf(CONNECT)).toBeUndefined();
  expect(list.textOf('model-catalog-issue-notice')).toContain('Missing declaration: f');
  expect((await show({ machineId: null, models: [], catalogIssues: [issue] })).place.textContent).toBe('');
});

test('the caller can connect the subscription, which is offered until its models are listed', async () => {
  refreshMachineSnapshot.mockRejectedValueOnce(new Error('asleep'));
  const onConnectChatGPT = vi.fn(async () => {});
  const props = { machineId: 'm', models: [subscription], onConnectChatGPT };
  const list = await show(props);
  expect(list.textOf(QUOTA_NOTICE)).toContain('Could not refresh');
  await list.press(CONNECT);
  expect(onConnectChatGPT).toHaveBeenCalledOnce();
  await (await show({ ...props, connectingChatGPT: true })).press(CONNECT);
  expect(onConnectChatGPT).toHaveBeenCalledOnce();
  expect((await show({ ...props, models: [model('sub-codex:a')] })).textOf(CONNECT)).toBeUndefined();
});

test('where the models are locked, no subscription is offered: its models would not be listed', async () => {
  const props = { machineId: 'm', models: [model('only')] };
  expect((await show(props)).textOf(CONNECT)).toContain('ChatGPT');
  buildVariant.lockedModelIds = new Set(['only']);
  onTestFinished(() => {
    buildVariant.lockedModelIds = null;
  });
  expect((await show(props)).textOf(CONNECT)).toBeUndefined();
});

test('the balance can be loaded again after a failure', async () => {
  const balance = 'profile-picker-managed-balance';
  fetchBalanceStatus.mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ balanceYuan: 7 });
  const list = await show({ machineId: null, models: [model('paid', { isProxy: true })] });
  expect(list.textOf(balance)).toContain('tap to retry');
  await list.press(balance);
  expect(list.textOf(balance)).toBe('Balance ¥7.00');
});
