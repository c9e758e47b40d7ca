import { useMemo } from 'react';
import { useMachineReader } from '@/loading/useMachineReader';
import {
  type HostPluginMessageAction,
  type HostPluginSlotPage,
  pluginMessageActions,
  pluginPageForSlot,
} from '@/sync/hostPlugins/declared';
import { hostPluginLists } from '@/sync/hostPlugins/hostPluginLists';

const NO_ACTIONS: readonly HostPluginMessageAction[] = [];

/** Empty until the machine has answered. */
export function useHostPluginMessageActions(
  machineId: string | null,
  workdir?: string,
): readonly HostPluginMessageAction[] {
  const { data: plugins } = useMachineReader(hostPluginLists, machineId, { part: workdir });
  // Memoised by hand, because a new list renders all rows of a chat again.
  return useMemo(() => {
    const actions = pluginMessageActions(plugins ?? []);
    return actions.length > 0 ? actions : NO_ACTIONS;
  }, [plugins]);
}

export function useHostPluginPageForSlot(
  machineId: string | null | undefined,
  slot: string,
  workdir?: string,
): HostPluginSlotPage | null {
  const { data: plugins } = useMachineReader(hostPluginLists, machineId, { part: workdir });
  return pluginPageForSlot(plugins ?? [], slot);
}
