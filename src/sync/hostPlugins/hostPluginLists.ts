import { createMachineReader } from '@/loading/machineReader';
import { installedHostPlugins } from './queryCache';

/**
 * The plugins of each machine together with those that it could install, for all views that show them or what they add. A
 * part is a project's folder. Fails while the machine doesn't answer.
 */
export const hostPluginLists = createMachineReader(
  'host plugins',
  // Loaded when first needed: the home's first screen shows what plugins add.
  async (machineId, workdir) =>
    (await import('./machinePlugins')).machineListHostPluginsStrict(machineId, workdir),
  // The machine's answer and the catalogue are both kept elsewhere for as long as they may be.
  { freshMs: 0 },
);

installedHostPlugins.subscribe(null, hostPluginLists.invalidate);
