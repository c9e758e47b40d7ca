import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { approveTerminalLink } from '@/auth/account/authAccountApprove';
import { getAccessToken } from '@/auth/tokenStorage';
import { createPracticePhoneHost } from '@/components/dev/practicePhoneHost';
import { Modal } from '@/modal/modalManager';
import { refreshMachines } from '../refreshMachines';
import { phoneUseView } from './phoneUseStatus';
import { createPhoneUseSteps, type PhoneUseHost } from './phoneUseSteps';

vi.mock('@/auth/account/authAccountApprove');
vi.mock('@/auth/tokenStorage');
vi.mock('../refreshMachines');

const LINK = 'pellu://terminal?a2V5';
const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});

function begin(changes: Partial<PhoneUseHost> = {}) {
  const steps = createPhoneUseSteps({ ...createPracticePhoneHost(async () => LINK), ...changes });
  return { steps, shown: () => steps.state.getState() };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.mocked(getAccessToken).mockResolvedValue('token');
  // None of the steps depends on the list of machines.
  vi.mocked(refreshMachines).mockRejectedValue(new Error('Server unavailable'));
});
afterEach(() => {
  vi.useRealTimers();
});

test('the bootstrap makes the phone ready, and revoking undoes it', async () => {
  const { steps, shown } = begin();
  await steps.begin();
  expect(phoneUseView(shown().status)).toMatchObject({ isHostRunning: true, isReady: false });
  await steps.bootstrap();
  expect(shown()).toMatchObject({
    busy: null,
    isCapsuleShown: true,
    message: '自拉起与本机授权已完成 (accessibility, battery)',
  });
  expect(phoneUseView(shown().status)).toMatchObject({
    isReady: true,
    machineTitle: 'Android 手机 (本机)',
    machineSubtitle: '在线 · OwnerRpc 直连 · ID: practice',
    readiness: 'Helper: 已连接 · 无障碍: 已开启 · 电池豁免: 已开启 · 虚拟屏: #7 运行中',
  });
  await steps.revoke();
  expect(shown()).toMatchObject({ isCapsuleShown: false, message: '已撤销本机授权 (accessibility)' });
  expect(alert).not.toHaveBeenCalled();
});

test.each([
  [{ ok: true }, '自拉起与本机授权已完成 (OK)', null],
  [
    { ok: false, userGuidance: ' Allow it ', error: 'denied', lastError: '' },
    'Allow it\ndenied',
    '自拉起未完成',
  ],
  [{ ok: false }, '{"ok":false}', '自拉起未完成'],
])('the bootstrap with the result %o', async (answer, message, title) => {
  const { steps, shown } = begin({ bootstrap: async () => answer });
  await steps.bootstrap();
  expect(shown().message).toBe(message);
  expect(alert.mock.calls).toEqual(title ? [[title, message]] : []);
});

test('a refusal by the phone is shown on the page and in an alert', async () => {
  const refuse = () => Promise.reject(new Error('denied'));
  const { steps, shown } = begin({
    bootstrap: refuse,
    revoke: async () => ({ ok: false, error: 'denied' }),
    showCapsule: refuse,
    bindAccount: async () => ({ qrUrl: 'https://other.example' }),
  });
  await steps.bootstrap();
  await steps.revoke();
  await steps.showCapsule(false);
  expect(shown()).toMatchObject({ message: 'denied', isCapsuleShown: false });
  await steps.bindAccount();
  const notBound = '未获取到绑定令牌: {"qrUrl":"https://other.example"}';
  expect(shown()).toMatchObject({ message: notBound, busy: null });
  expect(alert.mock.calls).toEqual([
    ['自拉起失败', 'denied'],
    ['撤销失败', 'denied'],
    ['悬浮窗设置失败', 'denied'],
    ['绑定失败', notBound],
  ]);
  expect(approveTerminalLink).not.toHaveBeenCalled();
});

test('the machine is bound after the server has approved it, even if the host notices late', async () => {
  const status = vi.fn(async () => ({ hostRunning: true }));
  const { steps, shown } = begin({ status });
  const binding = steps.bindAccount();
  await vi.advanceTimersByTimeAsync(19_999);
  expect(shown().busy).toBe('bind');
  await vi.advanceTimersByTimeAsync(1);
  await binding;
  expect(status).toHaveBeenCalledTimes(20);
  expect(approveTerminalLink).toHaveBeenCalledExactlyOnceWith('token', LINK);
  expect(shown()).toMatchObject({ busy: null, message: '本机 Android Machine 已绑定到当前账号' });
});

test('without an account the machine can not be bound', async () => {
  vi.mocked(getAccessToken).mockResolvedValue(null);
  const { steps } = begin();
  await steps.bindAccount();
  expect(alert).toHaveBeenCalledWith('请先登录账号', expect.any(String));
});
