/** Reads the machine that a URL may name. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { useStorage } from '@/sync/store/storage';
import { selectMachineOfConversation } from './selectMachineOfConversation';

export function routeMachineFilter({
  machineId,
  machine,
}: Readonly<Record<string, unknown>>): string | undefined {
  return [machineId, machine].map((value) => (typeof value === 'string' ? value.trim() : '')).find(Boolean);
}

/** Selects the machine that the URL names, if it is one of the user's, and returns its id. */
export function useApplyRouteMachineFilter(): string | undefined {
  const machineId = routeMachineFilter(useLocalSearchParams());
  // If a link starts the app, the list of machines hasn't loaded yet.
  const isKnown = useStorage(({ machines }) => !!machineId && machines.has(machineId));
  useEffect(() => {
    if (isKnown) selectMachineOfConversation(machineId);
  }, [machineId, isKnown]);
  return machineId;
}
