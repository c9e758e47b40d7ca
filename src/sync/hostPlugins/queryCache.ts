/** Answers of machines about their plugins, kept for a short while and shared by all who ask. */
import { createMachineReader } from '@/loading/machineReader';

export const HOST_PLUGIN_CACHE_MS = 30_000;

const options = { freshMs: HOST_PLUGIN_CACHE_MS };
/** Loaded when first needed: the home's first screen hears of changes to the plugins. */
const calls = () => import('./pluginCalls');

/** The plugins of each machine. A part is a project's folder: it may have switched some on or off for itself. */
export const hostPluginLists = createMachineReader(
  'host plugins',
  async (machineId, workdir) => (await calls()).askForHostPlugins(machineId, workdir),
  options,
);

export const hostPluginRecommendations = createMachineReader(
  'plugin recommendations',
  async (machineId) => (await calls()).askForRecommendations(machineId),
  options,
);

/** After every change to a machine's plugins; without an id, for all machines. */
export function invalidateHostPluginQueryCache(machineId?: string): void {
  hostPluginRecommendations.invalidate(machineId);
  hostPluginLists.invalidate(machineId);
}
