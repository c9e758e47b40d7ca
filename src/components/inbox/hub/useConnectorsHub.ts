/** The data that the connectors hub shows of its machine, and the actions that are running. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { type Action, useAction } from '@/hooks/useAction';
import { useActivePoll } from '@/hooks/useActivePoll';
import { useReturn } from '@/hooks/useReturn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type ConnectorDirectory, loadConnectorDirectory } from '@/sync/inbox/connectorDirectory';
import type { ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { refreshConnectorsFast } from '@/sync/inbox/connectorsRefresh';
import type { ConnectorsMachineSlice } from '@/sync/inbox/connectorsStore';
import {
  pauseConnectorSource,
  resumeConnectorSource,
  unbindConnectorSource,
} from '@/sync/inbox/connectorsWrites';
import { DEVICE_CONNECTORS_AVAILABLE, DEVICE_CONNECTORS_CAPABILITY } from '@/sync/inbox/device/capabilities';
import { type DeviceGrant, deviceGrantsStore, refreshDeviceGrants } from '@/sync/inbox/device/grants';
import { hubEntries } from '@/sync/inbox/hubEntries';
import { useConnectorsSnapshot } from '@/sync/inbox/useConnectorsSnapshot';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import type { SourceScreen } from '../instanceActions';

/** Polling interval while a source is neither receiving nor paused, which seldom lasts long. */
const POLL_MS = 8_000;
/** Polling interval at other times, since an agent or another device may change something. */
const IDLE_POLL_MS = 60_000;

export type Hub = SourceScreen & {
  data: ConnectorsMachineSlice;
  entries: readonly ConnectorEntry[];
  directory: ConnectorDirectory | undefined;
  grants: readonly DeviceGrant[];
  /**
   * Runs sign-ins and requests for the phone's permissions in parallel. Its rows are vendors and abilities of the
   * phone.
   */
  permissions: Action;
  /** Mounts one source at a time. Its rows are conversations. */
  mounting: Action;
};

const WRITES = {
  pause: pauseConnectorSource,
  resume: resumeConnectorSource,
  unmount: unbindConnectorSource,
};

export function useConnectorsHub(machineId: string | undefined): Hub {
  const data = useConnectorsSnapshot(machineId);
  // An agent may have changed something meanwhile.
  useReturn(() => {
    if (machineId) void refreshConnectorsFast(machineId);
  });
  const poll = () => {
    if (machineId) void refreshConnectorsFast(machineId, { skipSlowBackground: true });
  };
  const isSettled = data.sourceStatuses.every(({ state }) => state === 'receiving' || state === 'paused');
  useActivePoll(poll, isSettled ? IDLE_POLL_MS : POLL_MS, data.loaded);
  // Its failure isn't shown: the machine's own connectors are enough.
  const directory = useKeyedLoad('directory', loadConnectorDirectory).data;
  const grants = useStore(deviceGrantsStore, (state) => state.grants);
  const takesDeviceConnectors = useDaemonSupports(machineId, DEVICE_CONNECTORS_CAPABILITY);
  useEffect(() => {
    // After a failure, the phone's abilities show as not requested yet.
    if (DEVICE_CONNECTORS_AVAILABLE) refreshDeviceGrants().catch(() => {});
  }, []);
  const { templates, subscriptions, sourceStatuses, sourceSessions, mcpServers, hostPlugins } = data;
  const { subscriptionStatuses } = data;
  return {
    machineId,
    data,
    // Passed as single fields, since most changes to `data` only mark a running load.
    entries: hubEntries(
      {
        templates,
        subscriptions,
        sourceStatuses,
        sourceSessions,
        mcpServers,
        hostPlugins,
        subscriptionStatuses,
      },
      { directory, grants, takesDeviceConnectors },
    ),
    directory,
    grants,
    changes: useAction(),
    writes: WRITES,
    permissions: useAction({ parallelRows: true }),
    mounting: useAction(),
  };
}
