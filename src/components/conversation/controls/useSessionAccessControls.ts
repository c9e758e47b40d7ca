/**
 * The permission mode and the sandbox of a conversation's agent, as the composer and the toolbar show and change them.
 */
import type { RuntimeControlCapability } from '@/sync/ops/runtimeControls';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { showControlOutcome } from './controlOutcome';
import type { SessionRuntimeControls } from './useSessionRuntimeControls';

export type SessionAccessControls = {
  /** Undefined if the agent doesn't support changing it. */
  permissionMode?: string;
  /** Both functions resolve once the agent has answered, and show their errors themselves. */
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
  showControlOutcome(t('i18nWobba.permissionMode'), result);
}

async function changeSandboxPolicy(sessionId: string, policy: string): Promise<void> {
  const { sessionSetSandboxPolicy } = await import('@/sync/ops/interactions');
  try {
    await sessionSetSandboxPolicy(sessionId, policy);
  } catch (error) {
    const label = t('i18nWobba.sandboxPolicy');
    showControlOutcome(label, { outcome: 'failed', message: failureText(error) });
  }
}
