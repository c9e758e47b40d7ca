/*
 * The hook remembers the machine and the filter from the last run of its effect and compares them
 * with the current ones. If either went from one machine to another, it calls the callback first
 * and then dismisses to the home, provided that the page shows a conversation and the new machine
 * doesn't lead to one itself.
 */
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { switchLeadsToConversation } from '@/components/navigation/selectMachineOfConversation';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { type MachineChoice, machineSwitched, machineSwitchHomeHref } from './machineSwitch';

/**
 * After a switch to another machine, leaves conversations and personas of the previous one. Returns the
 * machine that it watches.
 */
export function useMachineSwitchGoesHome(onSwitched?: () => void, watchedMachineId?: string): string {
  const wobbaMachineId = useWobbaMachineId();
  const machineId = watchedMachineId ?? wobbaMachineId;
  const selectedFilter = useLocalSetting('selectedMachineIdFilter');
  const path = usePathname();
  const params = useGlobalSearchParams();
  const seen = useRef<MachineChoice>({ machineId, selectedFilter });

  // An effect event sees the latest path and parameters, yet navigating doesn't run the effect
  // again.
  const goHome = useEffectEvent(() => {
    onSwitched?.();
    const home = machineSwitchHomeHref(path, params);
    if (home && !switchLeadsToConversation(machineId)) router.dismissTo(home);
  });

  useEffect(() => {
    const previous = seen.current;
    // Stored even without a switch, so going from 'a' to null and then to 'b' never counts as one.
    seen.current = { machineId, selectedFilter };
    if (machineSwitched(previous, seen.current)) goHome();
  }, [machineId, selectedFilter]);

  return machineId;
}
