/** What a conversation's agent may do without asking, and what it may reach: what the composer and the toolbar change of it. */
import type { RuntimeControlCapability } from '@/sync/ops/runtimeControls';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { tellControlOutcome } from './controlOutcome';
import type { SessionRuntimeControls } from './useSessionRuntimeControls';

export type SessionAccessControls = {
  /** Missing where the agent does not let it be changed. */
  permissionMode?: string;
  /** Both resolve once the agent has answered, and tell the user of a failure themselves. */
  onPermissionModeChange?: (mode: string) => Promise<void>;
  sandboxPolicy: string;
  onSandboxPolicyChange?: (policy: string) => Promise<void>;
};

export function useSessionAccessControls(
  { id: sessionId, permissionMode, sandboxPolicy, metadata }: Session,
  { permissionMode: control, sandboxPolicySupported }: SessionRuntimeControls,
): SessionAccessControls {
  'use memo';
  return {
    sandboxPolicy,
    onSandboxPolicyChange: sandboxPolicySupported
      ? (policy) => changeSandboxPolicy(sessionId, policy)
      : undefined,
    ...(control.outcome !== 'unsupported' && {
      permissionMode: permissionMode || metadata?.permissionMode || 'default',
      onPermissionModeChange: (mode: string) => changePermissionMode(sessionId, mode, control),
    }),
  };
}

async function changePermissionMode(
  sessionId: string,
  mode: string,
  control: RuntimeControlCapability,
): Promise<void> {
  const { sessionApplyPermissionModeChange } = await import('@/sync/ops/runtimeControls');
  const result = await sessionApplyPermissionModeChange(sessionId, mode, control);
  tellControlOutcome(t('i18nWobba.permissionMode'), result);
}

async function changeSandboxPolicy(sessionId: string, policy: string): Promise<void> {
  const { sessionSetSandboxPolicy } = await import('@/sync/ops/interactions');
  try {
    await sessionSetSandboxPolicy(sessionId, policy);
  } catch (error) {
    // The policy from before is back on the screen, as it is on the machine.
    const label = t('i18nWobba.sandboxPolicy');
    tellControlOutcome(label, { outcome: 'failed', message: failureText(error) });
  }
}
