/**
 * What the device stores of each machine's connectors, so that the hub has something to show before the machine
 * answers.
 */
import { z } from 'zod';
import { elapsedSince } from '@/utils/clock';
import { listOf, readRows } from '@/utils/lenient';
import { encodeScopedKey, mobileCacheScope } from '../cache/cacheScope';
import { getConnectorsSwrDisk } from '../cache/connectorsCache';
import { HostPluginSchema } from '../hostPlugins/hostPlugin';
import { KeptSubscriptionSchema } from '../hostPlugins/subscriptionOps';
import {
  SourceSessionSchema,
  SourceStatusSchema,
  SubscriptionSchema,
  TemplateSchema,
} from '../ops/inboxSources';
import { McpServerSchema } from '../ops/mcpServers';
import {
  type ConnectorsMachineSlice,
  type ConnectorsSnapshot,
  connectorsOf,
  emptyConnectorsMachineSlice,
  type MachineMcpServer,
  useConnectorsStore,
} from './connectorsStore';

const MAX_AGE_MS = 14 * 24 * 60 * 60 * 1000;
const MAX_LENGTH = 524_288;

/** A snapshot that lacks one of these lists is useless. */
const neededListOf = <T>(row: z.ZodType<T>) => z.array(z.unknown()).transform((rows) => readRows(rows, row));

const SnapshotSchema = z.object({
  savedAt: z.number(),
  templates: neededListOf(TemplateSchema),
  subscriptions: neededListOf(SubscriptionSchema),
  sourceStatuses: neededListOf(SourceStatusSchema),
  sourceSessions: neededListOf(SourceSessionSchema),
  mcpServers: listOf(McpServerSchema),
  hostPlugins: listOf(HostPluginSchema),
  subscriptionStatuses: z
    .record(z.string(), z.unknown())
    .catch({})
    .transform((byVendor) => new Map(readRows(Object.entries(byVendor), VendorStatusSchema))),
});
const VendorStatusSchema = z.tuple([z.string(), KeptSubscriptionSchema]);

/** Reads only the device, and writes nothing to the store, so that a screen may call it while it renders. */
export function loadPersistedConnectorsSnapshot(machineId: string): ConnectorsSnapshot | null {
  const place = placeOf(machineId);
  if (!place) return null;
  const { disk, key } = place;
  try {
    const text = disk.getString(key);
    if (text === undefined) return null;
    const snapshot = SnapshotSchema.parse(JSON.parse(text));
    const age = elapsedSince(snapshot.savedAt);
    if (age <= MAX_AGE_MS) return snapshot;
    // One of the future stays: this device's clock may be wrong for a moment only.
    if (age === Number.POSITIVE_INFINITY) return null;
  } catch {
    // What can't be read is of no more use than what is too old.
  }
  try {
    disk.delete(key);
  } catch {
    // The next read tries again.
  }
  return null;
}

export function savePersistedConnectorsSnapshot(machineId: string): void {
  const slice = connectorsOf(machineId);
  const place = placeOf(machineId);
  if (!place || !slice?.loaded) return;
  const { templates, subscriptions, sourceStatuses, sourceSessions, mcpServers, hostPlugins } = slice;
  const text = JSON.stringify({
    savedAt: slice.savedAt || Date.now(),
    templates,
    subscriptions,
    sourceStatuses,
    sourceSessions,
    mcpServers: mcpServers.map(withoutTransport),
    hostPlugins,
    subscriptionStatuses: Object.fromEntries(slice.subscriptionStatuses),
  });
  if (text.length > MAX_LENGTH) return;
  try {
    place.disk.set(place.key, text);
  } catch {
    // The store is full. The machine will send it all again.
  }
}

/** Loads the stored snapshot into the store, unless newer data is there. */
export function hydrateConnectorsMachine(machineId: string): ConnectorsMachineSlice {
  const slice = connectorsOf(machineId);
  if (slice?.loaded) return slice;
  const snapshot = loadPersistedConnectorsSnapshot(machineId);
  if (snapshot) {
    useConnectorsStore
      .getState()
      .upsertMachine(machineId, () => ({ ...snapshot, loaded: true, loadError: null }));
  }
  return connectorsOf(machineId) ?? emptyConnectorsMachineSlice();
}

/** The machine's answer has more. */
function withoutTransport(server: MachineMcpServer): MachineMcpServer {
  const { id, name, enabled, status, toolCount, toolNamePrefix } = server;
  return { id, name, enabled, status, toolCount, toolNamePrefix };
}

/** Null while nobody is signed in. */
function placeOf(machineId: string) {
  const scope = mobileCacheScope();
  const disk = scope && machineId ? getConnectorsSwrDisk() : null;
  return disk && { disk, key: encodeScopedKey([scope, machineId]) };
}
