/** The machine that serves calls, and how its operations for them are reached. */
import { hasLocalDaemon } from '@/platform/localDaemon';
import { type RpcTarget, rpcCall } from '@/rpc/client';
import { resolveMachineRpcRoute, routeToRpcTarget, routeToScopeId } from '@/rpc/machineRoute';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { featureEnabledFor, LIVE_CAPABILITY } from './featureGates';

export type LiveRoute = { scope: string; target: RpcTarget };

/** This device's own machine, else the first one that offers calls. */
export function resolveLiveMachine(): string | null {
  const { localMachineId, daemonInfoByMachine } = storage.getState();
  if (localMachineId && hasLocalDaemon()) return localMachineId;
  const offersCalls = (id: string) => featureEnabledFor(daemonInfoByMachine, id, LIVE_CAPABILITY);
  return [...daemonInfoByMachine.keys()].find(offersCalls) ?? null;
}

/** Fails with a text for the user. */
export function liveRoute(machineId: string | null): LiveRoute {
  const { localMachineId } = storage.getState();
  const route = resolveMachineRpcRoute({
    hasLocalDaemon: hasLocalDaemon(),
    sessionMachineId: machineId,
    localMachineId,
  });
  if (route.kind === 'unreachable') throw new Error(t('i18nLive.noLiveMachine'));
  return { scope: routeToScopeId(route, localMachineId), target: routeToRpcTarget(route) };
}

export const callLive = (
  { scope, target }: LiveRoute,
  method: string,
  params: Readonly<Record<string, unknown>>,
): Promise<unknown> => rpcCall(`${scope}:${method}`, params, target);
