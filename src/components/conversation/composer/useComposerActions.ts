import type { ComposerAction } from '@/components/composer/agentInputTypes';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { hostPluginLists } from '@/sync/hostPlugins/hostPluginLists';

const NO_ACTIONS: readonly ComposerAction[] = [];

/**
 * The entries that plugins of this computer add to the plus menu. They open pages that only this computer can reach.
 */
export function useComposerActions(
  localMachineId: string | null,
  workdir: string | undefined,
): readonly ComposerAction[] {
  const { data = NO_ACTIONS, reload } = useKeyedLoad(
    localMachineId ? [localMachineId, workdir] : null,
    ([machineId, path]) => loadActions(machineId, path),
  );
  useReaderChanges(hostPluginLists, localMachineId, reload);
  return data;
}

async function loadActions(machineId: string, workdir: string | undefined): Promise<ComposerAction[]> {
  const [plugins, { composerActionsFromHostPlugins }] = await Promise.all([
    hostPluginLists.read(machineId, { part: workdir }),
    import('../starter/starterSuggestions'),
  ]);
  return composerActionsFromHostPlugins(plugins);
}
