import { useEffect, useMemo } from 'react';
import { hostPluginLists } from '../hostPlugins/hostPluginLists';
import { startMachinePoll } from '../machines/machinePoll';
import { inboxSourceLists } from '../ops/inboxSources';
import { mcpServerLists } from '../ops/mcpServers';
import { refreshConnectorsFast } from './connectorsRefresh';
import { loadPersistedConnectorsSnapshot } from './connectorsSnapshot';
import {
  type ConnectorsMachineSlice,
  connectorsOf,
  emptyConnectorsMachineSlice,
  useConnectorsStore,
} from './connectorsStore';

const NOTHING_KNOWN = emptyConnectorsMachineSlice();

/**
 * What is known of a machine's connectors, from the first render on; the machine is then read again. It is the same
 * object while nothing changes.
 */
export function useConnectorsSnapshot(machineId: string | null | undefined): ConnectorsMachineSlice {
  const slice = useConnectorsStore(({ byMachine }) => byMachine.get(machineId ?? '')) ?? NOTHING_KNOWN;
  const { loaded, loadingFast } = slice;
  const persisted = useMemo(() => {
    const snapshot = machineId && !loaded ? loadPersistedConnectorsSnapshot(machineId) : null;
    return snapshot && { ...NOTHING_KNOWN, ...snapshot, loaded: true, loadingFast };
  }, [machineId, loaded, loadingFast]);

  useEffect(() => {
    if (!machineId) return;
    const watch = (readSoon: () => void) => {
      const stops = [inboxSourceLists, mcpServerLists, hostPluginLists].map((lists) =>
        lists.subscribe(machineId, readSoon),
      );
      return () => {
        for (const stop of stops) stop();
      };
    };
    return startMachinePoll(machineId, () => readConnectors(machineId), { watch }).stop;
  }, [machineId]);

  return persisted ?? slice;
}

async function readConnectors(machineId: string): Promise<void> {
  await refreshConnectorsFast(machineId);
  const { loadError } = connectorsOf(machineId) ?? {};
  if (loadError) throw loadError;
}
