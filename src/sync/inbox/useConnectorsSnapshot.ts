import { useEffect, useMemo } from 'react';
import { onMachineReturn } from '../machines/machineReturns';
import { refreshConnectorsFast } from './connectorsRefresh';
import { loadPersistedConnectorsSnapshot } from './connectorsSnapshot';
import {
  type ConnectorsMachineSlice,
  emptyConnectorsMachineSlice,
  useConnectorsStore,
} from './connectorsStore';

const NOTHING_KNOWN = emptyConnectorsMachineSlice();

/**
 * What is known of a machine's connectors, from the first frame on; the machine is asked for news. It is the same object
 * while nothing changes.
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
    const refresh = () => void refreshConnectorsFast(machineId);
    refresh();
    return onMachineReturn([machineId], refresh);
  }, [machineId]);

  return persisted ?? slice;
}
