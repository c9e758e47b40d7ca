/** Determines what the app shows while it has no machine to work with. */
import type { DaemonBootSnapshot } from '@/sync/socket/daemonBootStatus';
import { t } from '@/text';

export type MachineOnboardingState = 'ready' | 'connecting' | 'needs-machine' | 'loading';

export type DaemonFailure = Extract<DaemonBootSnapshot, { phase: 'failed' }>;

export function resolveMachineOnboardingState(facts: {
  machineId: string | null | undefined;
  awaitingLocalDaemon: boolean;
  isDataReady: boolean;
}): MachineOnboardingState {
  if (facts.machineId) return 'ready';
  if (facts.awaitingLocalDaemon) return 'connecting';
  return facts.isDataReady ? 'needs-machine' : 'loading';
}

export function describeDaemonFailureKind(kind: string): string {
  switch (kind) {
    case 'binary-not-found':
      return t('startupDiagnostic.daemonKindBinaryNotFound');
    case 'spawn-failed':
      return t('startupDiagnostic.daemonKindSpawnFailed');
    case 'socket-never-appeared':
      return t('startupDiagnostic.daemonKindSocketTimeout');
    default:
      return t('startupDiagnostic.daemonKindTimeout');
  }
}
