/** Changes to one source. Each resolves once the store has what the machine reports of it afterwards. */
import { InflightDedupe } from '@/utils/InflightDedupe';
import { withEntry } from '@/utils/mapEntries';
import {
  type InboxGroupState,
  machineInboxGroupState,
  machineInboxSetGroupDefault,
} from '../ops/inboxConnectors';
import {
  machineInboxBindSource,
  machineInboxDisconnectSource,
  machineInboxResumeSource,
  machineInboxUnbindSource,
} from '../ops/inboxSources';
import { refreshConnectorsFast } from './connectorsRefresh';
import { beginRun, claimWrite, onConnectorsPurged } from './connectorsRuns';
import { connectorsOf, useConnectorsStore } from './connectorsStore';

const groupFetches = new InflightDedupe<InboxGroupState | null>();

onConnectorsPurged(() => groupFetches.clear());

/**
 * How a source deals with groups; null where it can't receive whole groups, or the machine didn't answer. The machine
 * is asked until it answers, and then only when forced.
 */
export function fetchConnectorInstanceGroup(
  machineId: string,
  source: string,
  { force = false }: { force?: boolean } = {},
): Promise<InboxGroupState | null> {
  if (!machineId || !source) return Promise.resolve(null);
  const key = `${machineId}:${source}`;
  if (force) return groupFetches.runAnew(key, () => readGroup(machineId, source));
  const known = connectorsOf(machineId)?.groupBySource.get(source);
  if (known !== undefined && !groupFetches.has(key)) return Promise.resolve(known);
  return groupFetches.run(key, () => readGroup(machineId, source));
}

/** Null when the machine refuses. */
export const bindConnectorSource = (machineId: string, source: string, sessionId: string) =>
  thenRefresh(machineId, machineInboxBindSource(machineId, source, sessionId));

export const unbindConnectorSource = (machineId: string, source: string) =>
  thenRefresh(machineId, machineInboxUnbindSource(machineId, source));

export const pauseConnectorSource = (machineId: string, source: string) =>
  thenRefresh(machineId, machineInboxDisconnectSource(machineId, source));

export const resumeConnectorSource = (machineId: string, source: string) =>
  thenRefresh(machineId, machineInboxResumeSource(machineId, source));

/** `smart` has a decision model choose what wakes the agent; otherwise only what is addressed to it does. */
export async function setConnectorGroupDefaultMode(
  machineId: string,
  source: string,
  smart: boolean,
): Promise<{ ok: boolean; error?: string }> {
  showGroupLoading(machineId, source);
  const answer = await machineInboxSetGroupDefault(machineId, source, smart ? 'smart' : 'mention');
  await Promise.all([
    fetchConnectorInstanceGroup(machineId, source, { force: true }),
    refreshSources(machineId),
  ]);
  return answer;
}

async function readGroup(machineId: string, source: string): Promise<InboxGroupState | null> {
  const run = beginRun();
  showGroupLoading(machineId, source);
  const state = await machineInboxGroupState(machineId, source);
  if (claimWrite(run, `group:${machineId}:${source}`)) {
    const group = state?.fullGroupSupported ? state : null;
    useConnectorsStore.getState().upsertMachine(machineId, ({ groupBySource, groupLoadingBySource }) => ({
      groupBySource: state ? withEntry(groupBySource, source, group) : groupBySource,
      groupLoadingBySource: withEntry(groupLoadingBySource, source, false),
    }));
  }
  return connectorsOf(machineId)?.groupBySource.get(source) ?? null;
}

/** Until the next read of the group settings ends. */
function showGroupLoading(machineId: string, source: string): void {
  useConnectorsStore.getState().upsertMachine(machineId, ({ groupLoadingBySource }) => ({
    groupLoadingBySource: withEntry(groupLoadingBySource, source, true),
  }));
}

async function thenRefresh<Answer>(machineId: string, request: Promise<Answer>): Promise<Answer> {
  const answer = await request;
  if (answer) await refreshSources(machineId);
  return answer;
}

function refreshSources(machineId: string): Promise<void> {
  return refreshConnectorsFast(machineId, { skipSlowBackground: true });
}
