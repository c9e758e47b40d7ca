/** Finds the target of `rpcCall` and its scope id for a session whose machine is known. */
import { decideDaemonTransport } from '@/sync/daemonTransport';
import { t } from '@/text';
import type { RpcTarget } from './client';

export type MachineRpcRoute =
  | { kind: 'local' }
  | { kind: 'remote'; machineId: string }
  /** The reason is shown to the user. */
  | { kind: 'unreachable'; reason: string };

export function resolveMachineRpcRoute({
  hasLocalDaemon,
  sessionMachineId,
  localMachineId,
}: {
  hasLocalDaemon: boolean;
  sessionMachineId: string | null | undefined;
  localMachineId: string | null | undefined;
}): MachineRpcRoute {
  const route = decideDaemonTransport({
    purpose: 'rpc',
    hasLocalDaemon,
    targetMachineId: sessionMachineId,
    localMachineId,
  });
  switch (route.kind) {
    case 'local-ipc':
      return { kind: 'local' };
    case 'unreachable':
      return { kind: 'unreachable', reason: t('i18nOther.machineUnbound') };
    default:
      return { kind: 'remote', machineId: route.machineId };
  }
}

/** An unreachable machine has no target, so callers must check for it first. */
export function routeToRpcTarget(route: MachineRpcRoute): RpcTarget {
  return route.kind === 'remote' ? { machineId: route.machineId } : 'local';
}

export function routeToScopeId(route: MachineRpcRoute, localMachineId: string | null | undefined): string {
  const scopeId = route.kind === 'remote' ? route.machineId : localMachineId?.trim();
  if (!scopeId) throw new Error(t('i18nOther.daemonNotReady'));
  return scopeId;
}
