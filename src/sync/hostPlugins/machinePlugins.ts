/** The host plugins of a machine: what it has, what it recommends, and switching and connecting them. */
import { z } from 'zod';
import { withDeadline } from '@/net/abort';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { optionalFlag, readRows } from '@/utils/lenient';
import {
  askMachine,
  askMachineForList,
  foldFailure,
  type MachineAnswer,
  refusal,
  withPayload,
} from '../ops/envelope';
import { getServerUrl } from '../server/serverConfig';
import { getLocalHostInfo, type RpcParams } from '../socket/localHost';
import { BUILTIN_HOST_PLUGINS } from './builtinHostPlugins';
import { mergeHostPluginsWithCatalog } from './catalogueMerge';
import { resolvePluginCatalogServerUrl } from './catalogueServer';
import {
  type HostPlugin,
  type HostPluginListResult,
  HostPluginSchema,
  type MachineRecommendation,
  type PluginRecommendation,
} from './hostPlugin';
import { fetchPluginCatalog, refreshHostPluginPackageIndexes } from './pluginCatalogue';
import { hostPluginRecommendations, installedHostPlugins } from './queryCache';

const LOCAL_HOST_WAIT_MS = 5_000;
/** Screens that show plugins don't wait longer for a machine that may be asleep. */
const LIST_TIMEOUT_MS = 5_000;

const AuthStatusSchema = z.object({
  /** Any other value counts as unknown. */
  status: z.enum(['connected', 'disconnected']).or(z.literal('unknown')).catch('unknown'),
  installed: optionalFlag,
  enabled: optionalFlag,
  authenticated: optionalFlag,
  connected: optionalFlag,
  reachable: optionalFlag,
});

export type PluginAuthStatus = MachineAnswer & z.infer<typeof AuthStatusSchema>;

/** Never fails: the built-in plugins stand in. A project may have switched some on or off for itself. */
export function machineListHostPlugins(machineId: string, workdir?: string): Promise<HostPluginListResult> {
  return foldFailure<HostPluginListResult, HostPluginListResult>(
    () => installedHostPlugins.read(machineId, { part: workdir }),
    builtinsOnly,
  );
}

const lateAnswers = new InflightDedupe<void>();

/**
 * When a machine answers too late, the views that show its plugins are notified to read them again, now from the
 * cache.
 */
export async function machineListHostPluginsSoft(
  machineId: string,
  workdir?: string,
  timeoutMs: number = LIST_TIMEOUT_MS,
): Promise<HostPluginListResult> {
  const request = machineListHostPlugins(machineId, workdir);
  try {
    return await withDeadline(request, timeoutMs);
  } catch {
    void lateAnswers.run(JSON.stringify([machineId, workdir]), async () => {
      const { error } = await request;
      if (!error) installedHostPlugins.announce(machineId);
    });
    return builtinsOnly('list-host-plugins timed out');
  }
}

/**
 * The machine's plugins and those that it could install. Only who installs or upgrades them needs the releases of their
 * packages. Fails when a private deployment has no catalogue.
 */
export async function machineListHostPluginsWithCatalog(
  machineId: string | null,
  workdir?: string,
  {
    refreshPackageIndexes = true,
    serverUrl = getServerUrl(),
  }: { refreshPackageIndexes?: boolean; serverUrl?: string } = {},
): Promise<HostPluginListResult> {
  const catalogueServer = await resolvePluginCatalogServerUrl(machineId, serverUrl);
  const [{ error, ...list }, items] = await Promise.all([
    machineId ? machineListHostPluginsSoft(machineId, workdir) : builtinsOnly(),
    fetchPluginCatalog(catalogueServer),
  ]);
  const own = list.plugins.length > 0 ? list.plugins : BUILTIN_HOST_PLUGINS;
  const plugins = mergeHostPluginsWithCatalog(own, items);
  return {
    ...list,
    plugins: refreshPackageIndexes
      ? await refreshHostPluginPackageIndexes(plugins, catalogueServer)
      : plugins,
    ...(error && { machineError: error }),
    ...(error && items.length === 0 && { error }),
  };
}

/**
 * The same for callers that offer only what the machine has. Rejects while the machine doesn't answer: the built-in
 * plugins may be missing there.
 */
export async function machineListHostPluginsStrict(
  machineId: string,
  workdir?: string,
): Promise<readonly HostPlugin[]> {
  const options = { refreshPackageIndexes: false };
  const { plugins, machineError } = await machineListHostPluginsWithCatalog(machineId, workdir, options);
  if (machineError) throw new Error(machineError);
  return plugins;
}

function builtinsOnly(error?: string): HostPluginListResult {
  return { plugins: BUILTIN_HOST_PLUGINS, ...(error && { error }) };
}

export function machineListHostPluginRecommendations(
  machineId: string,
): Promise<{ recommendations: MachineRecommendation[]; error?: string }> {
  return foldFailure(
    async () => ({ recommendations: await hostPluginRecommendations.read(machineId) }),
    (error) => ({ recommendations: [], error }),
  );
}

/** Empty when no list has it. */
export async function resolveRecommendationPrompt(
  machineId: string,
  pluginId: string,
  { id, prompt }: Pick<PluginRecommendation, 'id' | 'prompt'>,
): Promise<string> {
  if (prompt) return prompt;
  if (!machineId || !pluginId) return '';
  const promptIn = (plugins: readonly HostPlugin[]) =>
    plugins.find((plugin) => plugin.id === pluginId)?.recommendations.find((other) => other.id === id)
      ?.prompt;
  const where = { path: 'plugins', key: 'id', values: [pluginId] };
  const listedPrompt = await foldFailure(
    async () => {
      const rows = await askMachineForList(machineId, 'list-host-plugins', 'plugins', {}, { where });
      return promptIn(readRows(rows, HostPluginSchema));
    },
    () => undefined,
  );
  return listedPrompt || promptIn(BUILTIN_HOST_PLUGINS) || '';
}

/** Runs an operation that changes what the machine lists of its plugins. */
export const changePlugins = (machineId: string, method: string, params: RpcParams): Promise<MachineAnswer> =>
  foldFailure(
    () => installedHostPlugins.change(machineId, () => askMachine(machineId, method, params)),
    refusal,
  );

/** With a working directory, the change applies to that project alone. */
export function machineSetHostPluginEnabled(
  machineId: string,
  pluginId: string,
  enabled: boolean,
  workdir?: string,
): Promise<MachineAnswer> {
  return changePlugins(machineId, 'set-host-plugin-enabled', { pluginId, enabled, workdir });
}

/** Has the machine run the plugin's own sign-in. */
export async function machineStartHostPluginAuth(
  machineId: string,
  pluginId: string,
): Promise<MachineAnswer> {
  // The sign-in may open on this computer, whose host must be up for that.
  await getLocalHostInfo({ waitMs: LOCAL_HOST_WAIT_MS }).catch(() => null);
  return foldFailure(() => askMachine(machineId, 'start-host-plugin-auth', { pluginId }), refusal);
}

export function machineCheckHostPluginAuthStatus(
  machineId: string,
  pluginId: string,
): Promise<PluginAuthStatus> {
  const ask = () => askMachine(machineId, 'check-host-plugin-auth-status', { pluginId });
  return withPayload(foldFailure(ask, refusal), AuthStatusSchema);
}
