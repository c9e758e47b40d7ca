import { allOf, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useConnectorsStore } from '@/sync/inbox/connectorsStore';
import { fetchConnectorInstanceGroup } from '@/sync/inbox/connectorsWrites';
import { type ConnectorInstance, isOwnConnector } from '@/sync/inbox/instanceDetailModel';
import { toggleGroupAll } from '../instanceActions';

/**
 * The group settings of a connected source, and the function that changes them. All pages share what one of them loads.
 */
export function useInstanceGroup(machineId: string | undefined, instance: ConnectorInstance) {
  const { sourceId } = instance;
  // Cached settings show at once, but another device or an agent may have changed them.
  useKeyedLoad(isOwnConnector(instance) ? allOf(machineId, sourceId) : null, (key) =>
    fetchConnectorInstanceGroup(...key, { force: true }),
  );
  const known = useConnectorsStore(({ byMachine }) => byMachine.get(machineId ?? ''));
  return {
    group: known?.groupBySource.get(sourceId) ?? undefined,
    groupBusy: known?.groupLoadingBySource.get(sourceId) ?? false,
    onSetGroupAll: (all: boolean) => void toggleGroupAll(machineId, sourceId, all),
  };
}
