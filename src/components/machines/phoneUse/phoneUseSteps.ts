/** The actions for the agent host that is embedded in an Android phone, and their state. */
import { createStore } from 'zustand/vanilla';
import { approveTerminalLink } from '@/auth/account/authAccountApprove';
import { QR_LOGIN_PREFIX } from '@/auth/account/qrLogin';
import { getAccessToken } from '@/auth/tokenStorage';
import { Modal } from '@/modal/modalManager';
import { type AccountBind, startAndroidAccountBind, startAndroidPhoneUseHost } from '@/platform/androidHost';
import {
  bootstrapAndroidPhoneUseOnDevice,
  getAndroidPhoneUseStatus,
  type PhoneUseBootstrap,
  type PhoneUseRevocation,
  type PhoneUseStatus,
  revokeAndroidPhoneUsePermissionsOnDevice,
  setAndroidPhoneUseOverlayEnabled,
} from '@/platform/androidPhoneUse';
import { getServerUrl } from '@/sync/server/serverConfig';
import { errorText } from '@/utils/errorText';
import { pause } from '@/utils/pause';
import { refreshMachines } from '../refreshMachines';
import { bootstrapOutcome, revocationMessage } from './phoneUseStatus';

const BIND_WINDOW_S = 120;
const BOUND_POLLS = 20;
const BOUND_POLL_MS = 1000;

export type PhoneUseHost = {
  start(): Promise<unknown>;
  status(): Promise<PhoneUseStatus | null>;
  bootstrap(): Promise<PhoneUseBootstrap>;
  revoke(): Promise<PhoneUseRevocation>;
  showCapsule(isShown: boolean): Promise<unknown>;
  bindAccount(serverUrl: string, seconds: number): Promise<AccountBind>;
};

export const embeddedHost: PhoneUseHost = {
  start: startAndroidPhoneUseHost,
  status: getAndroidPhoneUseStatus,
  bootstrap: bootstrapAndroidPhoneUseOnDevice,
  revoke: revokeAndroidPhoneUsePermissionsOnDevice,
  showCapsule: setAndroidPhoneUseOverlayEnabled,
  bindAccount: startAndroidAccountBind,
};

type PhoneUseAction = 'bootstrap' | 'revoke' | 'bind';

type PhoneUseState = {
  status: PhoneUseStatus | null;
  /**
   * The action that was started last; null once it has ended. It only marks its row, and all rows can still
   * be pressed.
   */
  busy: PhoneUseAction | null;
  isCapsuleShown: boolean;
  message: string;
};

export function createPhoneUseSteps(host: PhoneUseHost) {
  const state = createStore<PhoneUseState>(() => ({
    status: null,
    busy: null,
    isCapsuleShown: true,
    message: '',
  }));
  const say = (message: string) => state.setState({ message });

  const readStatus = async () => {
    const status = await host.status();
    const shown = [status?.overlayEnabled, status?.accessibilityConnected].find(
      (flag) => typeof flag === 'boolean',
    );
    state.setState((current) => ({ status, isCapsuleShown: shown ?? current.isCapsuleShown }));
    return status;
  };

  async function refresh(): Promise<void> {
    try {
      await readStatus();
    } catch (error) {
      say(errorText(error));
    }
  }

  /** Marks the action's row while it runs. A failure is shown on the page and in an alert. */
  async function run(action: PhoneUseAction, failureTitle: string, step: () => Promise<void>) {
    state.setState({ busy: action });
    try {
      await step();
    } catch (error) {
      say(errorText(error));
      Modal.alert(failureTitle, errorText(error));
    } finally {
      state.setState(({ busy }) => ({ busy: busy === action ? null : busy }));
    }
  }

  async function begin(): Promise<void> {
    try {
      await host.start();
    } catch (error) {
      say(errorText(error));
    }
    await refresh();
  }

  const bootstrap = () =>
    run('bootstrap', '自拉起失败', async () => {
      await host.start();
      const { isDone, message } = bootstrapOutcome(await host.bootstrap());
      await refresh();
      await refreshMachines().catch(() => {});
      say(message);
      if (!isDone) Modal.alert('自拉起未完成', message);
    });

  const revoke = () =>
    run('revoke', '撤销失败', async () => {
      const result = await host.revoke();
      await refresh();
      say(revocationMessage(result));
    });

  async function showCapsule(isShown: boolean): Promise<void> {
    state.setState({ isCapsuleShown: isShown });
    try {
      await host.showCapsule(isShown);
      await refresh();
    } catch (error) {
      say(errorText(error));
      Modal.alert('悬浮窗设置失败', errorText(error));
    }
  }

  async function bindAccount(): Promise<void> {
    const token = (await getAccessToken())?.trim();
    if (!token) {
      return Modal.alert(
        '请先登录账号',
        '当前客户端尚未登录 Norvo 账号；未登录时本机 Android Machine 已直接以本地模式运行。',
      );
    }
    await run('bind', '绑定失败', async () => {
      await host.start();
      const answer = await host.bindAccount(getServerUrl(), BIND_WINDOW_S);
      if (!answer.qrUrl?.startsWith(QR_LOGIN_PREFIX)) {
        throw new Error(`未获取到绑定令牌: ${JSON.stringify(answer)}`);
      }
      await approveTerminalLink(token, answer.qrUrl);
      // The server has already added the machine, but the host has yet to notice.
      for (let poll = 0; poll < BOUND_POLLS; poll++) {
        await pause(BOUND_POLL_MS);
        if ((await readStatus())?.authStatus?.accountAuthenticated) break;
      }
      await refreshMachines().catch(() => {});
      say('本机 Android Machine 已绑定到当前账号');
    });
  }

  return { state, begin, refresh, bootstrap, revoke, showCapsule, bindAccount };
}
