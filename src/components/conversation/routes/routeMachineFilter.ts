/** An address may name the machine that it means. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { selectMachineOfConversation } from '@/components/wobba/selectMachineOfConversation';
import { useStorage } from '@/sync/store/storage';

export function routeMachineFilter({
  machineId,
  machine,
}: Readonly<Record<string, unknown>>): string | undefined {
  return [machineId, machine].map((value) => (typeof value === 'string' ? value.trim() : '')).find(Boolean);
}

/** Makes the app show that machine, if it is one of the user's, and gives its id. */
export function useApplyRouteMachineFilter(): string | undefined {
  const machineId = routeMachineFilter(useLocalSearchParams());
  // A link that starts the app comes before the list of machines.
  const isKnown = useStorage(({ machines }) => !!machineId && machines.has(machineId));
  useEffect(() => {
    if (isKnown) selectMachineOfConversation(machineId);
  }, [machineId, isKnown]);
  return machineId;
}
