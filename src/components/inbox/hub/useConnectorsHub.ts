/** What the connectors hub knows of its machine, and what it is busy with. */
import { useEffect } from 'react';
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
import { type DeviceGrant, refreshDeviceGrants, useDeviceGrants } from '@/sync/inbox/device/grants';
import { hubEntries } from '@/sync/inbox/hubEntries';
import { useConnectorsSnapshot } from '@/sync/inbox/useConnectorsSnapshot';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import type { SourceScreen, SourceWrite } from '../instanceActions';

/** While a source is neither receiving nor paused, which seldom lasts. */
const POLL_MS = 8_000;
/** For what an agent, or another device, may have changed. */
const IDLE_POLL_MS = 60_000;

export type Hub = SourceScreen & {
  data: ConnectorsMachineSlice;
  entries: readonly ConnectorEntry[];
  directory: ConnectorDirectory | undefined;
  grants: readonly DeviceGrant[];
  /** Sign-ins and the phone's permissions, side by side. Its rows are vendors and abilities of the phone. */
  permissions: Action;
  /** Mounts one source at a time. Its rows are conversations. */
  mounting: Action;
};

const WRITES = {
  pause: lookAfterRefusal(pauseConnectorSource),
  resume: lookAfterRefusal(resumeConnectorSource),
  unmount: lookAfterRefusal(unbindConnectorSource),
};

export function useConnectorsHub(machineId: string | undefined): Hub {
  const data = useConnectorsSnapshot(machineId);
  // An agent, or the settings of MCP servers, may have changed something meanwhile.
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
  const grants = useDeviceGrants((state) => state.grants);
  const takesDeviceConnectors = useDaemonSupports(machineId, DEVICE_CONNECTORS_CAPABILITY);
  useEffect(() => {
    // After a failure the phone's abilities show as not asked for.
    if (DEVICE_CONNECTORS_AVAILABLE) refreshDeviceGrants().catch(() => {});
  }, []);
  const { templates, subscriptions, sourceStatuses, sourceSessions, mcpServers, hostPlugins } = data;
  const { subscriptionStatuses } = data;
  return {
    machineId,
    data,
    // By its parts: most changes to the data are marks of a running load.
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

/**
 * The source that a machine can't change may be gone, or in another state than the one on screen. And where its answer was
 * lost, it may have changed the source.
 */
function lookAfterRefusal(write: SourceWrite): SourceWrite {
  return async (machineId, sourceId) => {
    let isDone = false;
    try {
      isDone = await write(machineId, sourceId);
      return isDone;
    } finally {
      if (!isDone) void refreshConnectorsFast(machineId, { force: true, skipSlowBackground: true });
    }
  };
}
