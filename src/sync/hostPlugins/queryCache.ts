/** Answers of machines about their plugins, kept for a short while and shared by all who ask. */
import { createMachineReader } from '@/loading/machineReader';
import { inboxSourceLists } from '../ops/inboxSources';
import { skillLists } from '../ops/skills';

const HOST_PLUGIN_CACHE_MS = 30_000;

const options = { freshMs: HOST_PLUGIN_CACHE_MS };
/** Loaded when first needed: the home's first screen only subscribes to changes of the plugins. */
const calls = () => import('./pluginCalls');

/** The plugins that each machine has. A part is a project's folder: it may have switched some on or off for itself. */
export const installedHostPlugins = createMachineReader(
  'installed plugins',
  async (machineId, workdir) => (await calls()).askForHostPlugins(machineId, workdir),
  options,
);

// Plugins bring skills and sources, which come, go and are switched with them.
installedHostPlugins.subscribe(null, skillLists.invalidate);
installedHostPlugins.subscribe(null, inboxSourceLists.invalidate);

export const hostPluginRecommendations = createMachineReader(
  'plugin recommendations',
  async (machineId) => (await calls()).askForRecommendations(machineId),
  options,
);

installedHostPlugins.subscribe(null, hostPluginRecommendations.invalidate);

/** For a machine whose plugins may have changed without the app; without an id, for all machines. */
export const invalidateHostPluginQueryCache = (machineId?: string): void =>
  installedHostPlugins.invalidate(machineId);
