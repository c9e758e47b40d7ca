/** The host plugins of a machine: what it has, what it recommends, and switching and connecting them. */
import { z } from 'zod';
import { optionalFlag, readRows } from '@/utils/lenient';
import { askMachine, askMachineForList, foldFailure, type MachineAnswer, refusal } from '../ops/envelope';
import { LIST_RPC_OMIT } from '../ops/listRpcProjection';
import { withPayload } from '../ops/payload';
import { getLocalHostInfo } from '../socket/localHost';
import { BUILTIN_HOST_PLUGINS } from './builtinHostPlugins';
import {
  type HostPlugin,
  HostPluginSchema,
  type PluginRecommendation,
  PluginRecommendationSchema,
} from './hostPlugin';

const LOCAL_HOST_WAIT_MS = 5_000;

const RecommendationSchema = PluginRecommendationSchema.extend({ pluginId: z.string().catch('') });

export type MachineRecommendation = z.infer<typeof RecommendationSchema>;

const AuthStatusSchema = z.object({
  /** Anything else than these is unknown. */
  status: z.enum(['connected', 'disconnected']).or(z.literal('unknown')).catch('unknown'),
  installed: optionalFlag,
  enabled: optionalFlag,
  authenticated: optionalFlag,
  reachable: optionalFlag,
});

export type PluginAuthStatus = MachineAnswer & z.infer<typeof AuthStatusSchema>;

/**
 * A project may have switched some on or off for itself.
 * STAND-IN: what the server's catalogue adds to a machine's plugins is not read yet.
 */
export async function machineListHostPluginsWithCatalog(
  machineId: string,
  workdir?: string,
): Promise<HostPlugin[]> {
  const params = { workdir };
  const options = { omit: LIST_RPC_OMIT['list-host-plugins'] };
  const rows = await askMachineForList(machineId, 'list-host-plugins', 'plugins', params, options);
  const plugins = readRows(rows, HostPluginSchema);
  return plugins.length > 0 ? plugins : [...BUILTIN_HOST_PLUGINS];
}

export async function machineListHostPluginRecommendations(
  machineId: string,
): Promise<MachineRecommendation[]> {
  const rows = await askMachineForList(machineId, 'list-host-plugin-recommendations', 'recommendations');
  return readRows(rows, RecommendationSchema);
}

/** Empty when nobody knows it. */
export async function resolveRecommendationPrompt(
  machineId: string,
  pluginId: string,
  { id, prompt }: Pick<PluginRecommendation, 'id' | 'prompt'>,
): Promise<string> {
  if (prompt) return prompt;
  const promptIn = (plugins: readonly HostPlugin[]) =>
    plugins.find((plugin) => plugin.id === pluginId)?.recommendations.find((other) => other.id === id)
      ?.prompt;
  const where = { path: 'plugins', key: 'id', values: [pluginId] };
  const told = await foldFailure(
    async () => {
      const rows = await askMachineForList(machineId, 'list-host-plugins', 'plugins', {}, { where });
      return promptIn(readRows(rows, HostPluginSchema));
    },
    () => undefined,
  );
  return told || promptIn(BUILTIN_HOST_PLUGINS) || '';
}

export const machineSetHostPluginEnabled = (
  machineId: string,
  pluginId: string,
  enabled: boolean,
): Promise<MachineAnswer> =>
  foldFailure(() => askMachine(machineId, 'set-host-plugin-enabled', { pluginId, enabled }), refusal);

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
