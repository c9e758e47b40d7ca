/**
 * Keeps the connectors store fresh, in two stages: the fast one reads what the hub needs to draw, the slow one the plugins
 * that the machine could install and the state of vendor subscriptions.
 */
import { modelsLocked } from '@/config/editionFeatures';
import { elapsedSince } from '@/utils/clock';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { PAGE_LOAD_TIMEOUT_MS, withLoadTimeout } from '@/utils/loadError';
import { mapWithConcurrency } from '@/utils/mapWithConcurrency';
import type { HostPlugin } from '../hostPlugins/hostPlugin';
import { hostPluginLists } from '../hostPlugins/hostPluginLists';
import { installedHostPlugins } from '../hostPlugins/queryCache';
import { machineSubscriptionStatus, type SubscriptionStatus } from '../hostPlugins/subscriptionOps';
import { forgetOnMachineReturn } from '../machines/machineReturns';
import {
  machineInboxConnectorTemplatesStrict,
  machineInboxSourceSessionsStrict,
  machineInboxSourceStatusStrict,
  machineInboxSubscriptionListStrict,
} from '../ops/inboxSources';
import { mcpServerLists } from '../ops/mcpServers';
import { beginRun, claimWrite, isEnded, mayWrite, onConnectorsPurged } from './connectorsRuns';
import { hydrateConnectorsMachine, savePersistedConnectorsSnapshot } from './connectorsSnapshot';
import { type ConnectorsMachineSlice, connectorsOf, useConnectorsStore } from './connectorsStore';

const PROBE_FRESH_MS = 60_000;
const PROBES_AT_ONCE = 2;

const slowRefreshes = new InflightDedupe<void>();
/** When each machine was last asked for the state of its vendor subscriptions. */
const probedAt = new Map<string, number>();

forgetOnMachineReturn(() => probedAt.clear());
onConnectorsPurged(() => {
  slowRefreshes.clear();
  probedAt.clear();
  useConnectorsStore.getState().resetAll();
});

/** A failure is stored in the slice; what was known before stays. Refreshes that run together share their calls. */
export async function refreshConnectorsFast(
  machineId: string,
  { force = false, skipSlowBackground = false }: { force?: boolean; skipSlowBackground?: boolean } = {},
): Promise<void> {
  if (!machineId) return;
  hydrateConnectorsMachine(machineId);
  const run = beginRun();
  await readConnectors(machineId, run, force);
  const { loaded, loadError } = connectorsOf(machineId) ?? {};
  if (skipSlowBackground || isEnded(run) || !loaded || loadError) return;
  void refreshConnectorsSlowBackground(machineId, { forceSubscriptionProbe: force });
}

export function refreshConnectorsSlowBackground(
  machineId: string,
  { forceSubscriptionProbe = false }: { forceSubscriptionProbe?: boolean } = {},
): Promise<void> {
  if (!machineId) return Promise.resolve();
  const start = async () => {
    const run = beginRun();
    const plugins = await readPluginsWithCatalogue(machineId, run);
    await probeSubscriptions(
      machineId,
      run,
      plugins.filter(isSubscriptionHostPlugin),
      forceSubscriptionProbe,
    );
  };
  return forceSubscriptionProbe
    ? slowRefreshes.runAnew(machineId, start)
    : slowRefreshes.run(machineId, start);
}

/** Stores the answer to signing in or out. A refresh that began before can't undo it. */
export function updateConnectorSubscriptionStatus(
  machineId: string,
  vendor: string,
  status: SubscriptionStatus,
): void {
  if (!machineId || !vendor) return;
  // Where no connectors were shown yet, the stored ones would later be laid over this.
  hydrateConnectorsMachine(machineId);
  probedAt.set(vendorKey(machineId, vendor), Date.now());
  writeSubscriptions(machineId, beginRun(), [[vendor, status]]);
}

/** Where the edition's models are locked, a subscription would bring none. */
export function isSubscriptionHostPlugin({ subscription }: HostPlugin): boolean {
  return !modelsLocked() && !!(subscription?.oauth?.provider || subscription?.vendor);
}

/** The vendor whose subscription the plugin connects. */
export function subscriptionVendorOf({ id, subscription, quota }: HostPlugin): string {
  return subscription?.vendor || quota?.vendor || id;
}

async function readConnectors(machineId: string, run: number, force: boolean): Promise<void> {
  const { upsertMachine } = useConnectorsStore.getState();
  const data = `connectors:${machineId}`;
  upsertMachine(machineId, () => ({ loadingFast: true }));
  try {
    const reads = Promise.all([
      machineInboxConnectorTemplatesStrict(machineId, { force }),
      machineInboxSubscriptionListStrict(machineId, { force }),
      machineInboxSourceStatusStrict(machineId, { force }),
      // Without an answer the mounts stay unknown; an empty list would show every source as mounted nowhere.
      machineInboxSourceSessionsStrict(machineId, { force }).catch(() => null),
      mcpServerLists.read(machineId).catch(() => null),
      // The slow stage brings them together with the catalogue.
      hostPluginLists.cached(machineId) ? null : installedHostPlugins.read(machineId).catch(() => null),
    ]);
    const [templates, subscriptions, sourceStatuses, sourceSessions, mcpServers] = await withLoadTimeout(
      reads,
      PAGE_LOAD_TIMEOUT_MS,
    );
    if (!claimWrite(run, data)) return;
    upsertMachine(machineId, (known) => ({
      savedAt: Date.now(),
      templates,
      subscriptions,
      sourceStatuses,
      sourceSessions: sourceSessions ?? known.sourceSessions,
      mcpServers: mcpServers ?? known.mcpServers,
      hostPlugins: known.hostPlugins.length > 0 ? known.hostPlugins : (latestPlugins(machineId) ?? []),
      loaded: true,
      loadingFast: false,
      loadError: null,
    }));
    savePersistedConnectorsSnapshot(machineId);
  } catch (loadError) {
    if (mayWrite(run, data)) upsertMachine(machineId, () => ({ loadingFast: false, loadError }));
  }
}

/** The plugins with the catalogue or, until that list has been read once, the machine's own. */
function latestPlugins(machineId: string): readonly HostPlugin[] | undefined {
  return hostPluginLists.cached(machineId) ?? installedHostPlugins.cached(machineId)?.plugins;
}

/** Resolves with the known plugins where the machine doesn't answer. */
async function readPluginsWithCatalogue(machineId: string, run: number): Promise<readonly HostPlugin[]> {
  // A private deployment may have no catalogue.
  const plugins = await hostPluginLists.read(machineId).catch(() => latestPlugins(machineId));
  if (!plugins) return connectorsOf(machineId)?.hostPlugins ?? [];
  if (claimWrite(run, `plugins:${machineId}`)) write(machineId, () => ({ hostPlugins: plugins }));
  return plugins;
}

async function probeSubscriptions(
  machineId: string,
  run: number,
  plugins: readonly HostPlugin[],
  isForced: boolean,
): Promise<void> {
  if (plugins.length === 0 || isEnded(run)) return;
  const known = connectorsOf(machineId)?.subscriptionStatuses;
  const statuses = await mapWithConcurrency(plugins, PROBES_AT_ONCE, async (plugin) => {
    const vendor = subscriptionVendorOf(plugin);
    const answer = (status: SubscriptionStatus) => [vendor, status] as const;
    if (!plugin.installed && !plugin.enabled) {
      return answer({ vendor, loggedIn: false, granted: false, connected: false });
    }
    const probe = vendorKey(machineId, vendor);
    const kept = known?.get(vendor);
    if (kept && !isForced && elapsedSince(probedAt.get(probe) ?? 0) < PROBE_FRESH_MS) return answer(kept);
    const status = await machineSubscriptionStatus(machineId, vendor);
    if (!isEnded(run)) probedAt.set(probe, Date.now());
    return answer(status);
  });
  writeSubscriptions(machineId, run, statuses);
}

/** When two plugins connect the same vendor, the later status counts. */
function writeSubscriptions(
  machineId: string,
  run: number,
  statuses: readonly (readonly [vendor: string, SubscriptionStatus])[],
): void {
  const news = statuses.filter(([vendor]) => claimWrite(run, `subscription:${vendorKey(machineId, vendor)}`));
  if (news.length === 0) return;
  write(machineId, ({ subscriptionStatuses }) => ({
    subscriptionStatuses: new Map([...subscriptionStatuses, ...news]),
  }));
}

function write(
  machineId: string,
  update: (slice: ConnectorsMachineSlice) => Partial<ConnectorsMachineSlice>,
): void {
  const { upsertMachine } = useConnectorsStore.getState();
  upsertMachine(machineId, (slice) => ({ ...update(slice), savedAt: Date.now() }));
  savePersistedConnectorsSnapshot(machineId);
}

function vendorKey(machineId: string, vendor: string): string {
  return `${machineId}:${vendor}`;
}
