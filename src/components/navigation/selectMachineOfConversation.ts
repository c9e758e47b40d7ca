/** Switches to the machine of a conversation that a link or a notification opens, or to which the user goes back. */
import { storage } from '@/sync/store/storage';

let ledTo: string | null = null;

storage.subscribe(({ localSettings }) => {
  if (localSettings.selectedMachineIdFilter !== ledTo) ledTo = null;
});

/** Does nothing if the account has no such machine. */
export function selectMachineOfConversation(machineId: string | null | undefined): void {
  const { machines, localSettings, applyLocalSettings } = storage.getState();
  if (!machineId || !machines.has(machineId) || machineId === localSettings.selectedMachineIdFilter) return;
  ledTo = machineId;
  applyLocalSettings({ selectedMachineIdFilter: machineId });
}

/**
 * Whether the last switch was made to open a conversation. The app must then not go home, as it does after
 * other switches.
 */
export function switchLeadsToConversation(machineId: string): boolean {
  return machineId === ledTo;
}
