/** What the page of the phone's own machine says of it, in the same words in every language. */
import type {
  AndroidPhoneUseBootstrap,
  AndroidPhoneUseRevocation,
  AndroidPhoneUseStatus,
} from '@/platform/androidPhoneUse';

/** For a phone that doesn't tell its name. */
const UNNAMED_DEVICE = 'Android 手机';
const MACHINE_ID_CHARS_SHOWN = 8;

export type PhoneUseView = {
  machineId: string | null;
  machineTitle: string;
  machineSubtitle: string;
  isHostRunning: boolean;
  /** The phone's machine belongs to an account. */
  isBound: boolean;
  /** All that background control needs is in place. */
  isReady: boolean;
  readiness: string;
};

export function phoneUseView(status: AndroidPhoneUseStatus | null): PhoneUseView {
  const { hostRunning, platform, accessibilityConnected, batteryOptimizationExempt, authStatus } =
    status ?? {};
  const { machineId: hostMachineId, host } = status?.localHostInfo ?? {};
  const machineId = hostMachineId || authStatus?.machineId || null;
  const displayId = platform?.displayId ?? -1;
  const isHostRunning = !!hostRunning;
  return {
    machineId,
    machineTitle: `${host && host !== 'localhost' ? host : UNNAMED_DEVICE} (本机)`,
    machineSubtitle: machineId
      ? `${isHostRunning ? '在线 · OwnerRpc 直连' : '启动中'} · ID: ${machineId.slice(0, MACHINE_ID_CHARS_SHOWN)}`
      : '正在初始化内嵌 Host…',
    isHostRunning,
    isBound: !!authStatus?.accountAuthenticated,
    isReady: isHostRunning && !!platform?.attached && !!accessibilityConnected && !!batteryOptimizationExempt,
    readiness: [
      `Helper: ${platform?.attached ? '已连接' : '未连接'}`,
      `无障碍: ${accessibilityConnected ? '已开启' : '未开启'}`,
      `电池豁免: ${batteryOptimizationExempt ? '已开启' : '未开启'}`,
      `虚拟屏: ${displayId > 0 ? `#${displayId} 运行中` : '按需创建'}`,
    ].join(' · '),
  };
}

/** What the bootstrap has come to, and what is left for the user to do. */
export function bootstrapOutcome(result: AndroidPhoneUseBootstrap): { isDone: boolean; message: string } {
  if (result.ok) {
    const applied = result.appliedCapabilities?.join(', ') || 'OK';
    return { isDone: true, message: `自拉起与本机授权已完成 (${applied})` };
  }
  const guidance = [result.userGuidance, result.lastError, result.error]
    .map((text) => (typeof text === 'string' ? text.trim() : ''))
    .filter(Boolean)
    .join('\n');
  return { isDone: false, message: guidance || JSON.stringify(result) };
}

/** Throws the phone's reason when it has refused. */
export function revocationMessage({ ok, permissionResult, error }: AndroidPhoneUseRevocation): string {
  if (ok === false) throw new Error(error || permissionResult || '系统没有接受');
  return `已撤销本机授权 (${permissionResult || 'OK'})`;
}
