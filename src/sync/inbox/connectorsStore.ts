/** What is known of each machine's connectors: the data behind the connectors hub. */
import { create } from 'zustand';
import { withEntry } from '@/utils/mapEntries';
import type { HostPlugin } from '../hostPlugins/hostPlugin';
import type { SubscriptionStatus } from '../hostPlugins/subscriptionOps';
import type { InboxGroupState } from '../ops/inboxConnectors';
import type {
  ConnectorTemplate,
  InboxSourceSession,
  InboxSourceStatus,
  InboxSubscription,
} from '../ops/inboxSources';
import type { McpServer } from '../ops/mcpServers';

/** What the hub and the device's copy need of a server. Its command and address may contain keys. */
export type MachineMcpServer = Pick<
  McpServer,
  'id' | 'name' | 'enabled' | 'status' | 'toolCount' | 'toolNamePrefix'
>;

/** The part that the device keeps for the next start. */
export type ConnectorsSnapshot = {
  /** When the newest of this data came from the machine. */
  savedAt: number;
  /** What can be connected. */
  templates: readonly ConnectorTemplate[];
  /** What is connected; the id of each is that of its source. */
  subscriptions: readonly InboxSubscription[];
  sourceStatuses: readonly InboxSourceStatus[];
  /** The conversation in which each source is mounted. */
  sourceSessions: readonly InboxSourceSession[];
  mcpServers: readonly MachineMcpServer[];
  /** The plugins of the machine and, once these are known, those that it could install. */
  hostPlugins: readonly HostPlugin[];
  /** By vendor. */
  subscriptionStatuses: ReadonlyMap<string, SubscriptionStatus>;
};

export type ConnectorsMachineSlice = ConnectorsSnapshot & {
  /** The data has been loaded, from the machine or from the device. */
  loaded: boolean;
  loadingFast: boolean;
  /** Why the last refresh failed. */
  loadError: unknown;
  /** By source. Null where the source can't receive whole groups; missing until the machine has answered. */
  groupBySource: ReadonlyMap<string, InboxGroupState | null>;
  groupLoadingBySource: ReadonlyMap<string, boolean>;
};

type ConnectorsState = {
  byMachine: ReadonlyMap<string, ConnectorsMachineSlice>;
  upsertMachine(
    machineId: string,
    update: (slice: ConnectorsMachineSlice) => Partial<ConnectorsMachineSlice>,
  ): void;
  resetAll(): void;
};

export const useConnectorsStore = create<ConnectorsState>()((set) => ({
  byMachine: new Map(),
  upsertMachine: (machineId, update) =>
    set(({ byMachine }) => {
      const slice = byMachine.get(machineId) ?? emptyConnectorsMachineSlice();
      return { byMachine: withEntry(byMachine, machineId, { ...slice, ...update(slice) }) };
    }),
  resetAll: () => set({ byMachine: new Map() }),
}));

export function emptyConnectorsMachineSlice(): ConnectorsMachineSlice {
  return {
    savedAt: 0,
    templates: [],
    subscriptions: [],
    sourceStatuses: [],
    sourceSessions: [],
    mcpServers: [],
    hostPlugins: [],
    subscriptionStatuses: new Map(),
    loaded: false,
    loadingFast: false,
    loadError: null,
    groupBySource: new Map(),
    groupLoadingBySource: new Map(),
  };
}

export function connectorsOf(machineId: string): ConnectorsMachineSlice | undefined {
  return useConnectorsStore.getState().byMachine.get(machineId);
}
