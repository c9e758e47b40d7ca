import { useEffect, useState } from 'react';
import { useLatest } from '@/loading/useLatest';
import { useLocalMachineId, useMachineFilter } from '@/sync/store/machineHooks';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { createListeners } from '@/utils/listeners';
import { useReturn } from './useReturn';

/** The user has chosen a machine, perhaps the one that was chosen already. */
export const machineChosen = createListeners('choice of a machine');

/**
 * The machine of a page that changes things on it. It stays when the machine goes offline and another one would fit
 * better: no press may reach a machine that has just taken its place. It is decided anew when the user chooses a machine
 * or comes back to the page.
 */
export function usePageMachine(routeMachineId: string | null | undefined): string | undefined {
  const { machineId } = useMachineFilter({ routeMachineId });
  const choice = [routeMachineId, useLocalSetting('selectedMachineIdFilter'), useLocalMachineId()].join(' ');
  const [pinned, setPinned] = useState({ machineId, choice });
  const isKnown = useStorage(({ machines }) => machines.has(pinned.machineId ?? ''));
  const stays = isKnown && pinned.choice === choice;
  if (!stays && (pinned.machineId !== machineId || pinned.choice !== choice))
    setPinned({ machineId, choice });

  const decide = () => setPinned({ machineId, choice });
  const latest = useLatest(decide);
  useReturn(decide);
  useEffect(() => machineChosen.subscribe(() => latest.current()), [latest]);
  return stays ? pinned.machineId : machineId;
}
