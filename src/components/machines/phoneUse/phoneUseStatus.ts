/** The texts about the phone's own machine, which are the same in every language. */
import type { PhoneUseBootstrap, PhoneUseRevocation, PhoneUseStatus } from '@/platform/androidPhoneUse';

/** For a phone that doesn't report its name. */
const UNNAMED_DEVICE = 'Android 手机';
const MACHINE_ID_CHARS_SHOWN = 8;

export type PhoneUseView = {
  machineId: string | null;
  machineTitle: string;
  machineSubtitle: string;
  isHostRunning: boolean;
  /** Whether the phone's machine belongs to an account. */
  isBound: boolean;
  /** Whether all requirements for background control are met. */
  isReady: boolean;
  readiness: string;
};

export function phoneUseView(status: PhoneUseStatus | null): PhoneUseView {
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

/** Describes the result of the bootstrap, and what the user still has to do. */
export function bootstrapOutcome(result: PhoneUseBootstrap): { isDone: boolean; message: string } {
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

/** Throws the phone's reason if it has refused. */
export function revocationMessage({ ok, permissionResult, error }: PhoneUseRevocation): string {
  if (ok === false) throw new Error(error || permissionResult || '系统没有接受');
  return `已撤销本机授权 (${permissionResult || 'OK'})`;
}
