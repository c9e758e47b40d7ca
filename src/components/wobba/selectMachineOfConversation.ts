/** A link or a notification takes the app to the machine of its conversation. */
import { storage } from '@/sync/store/storage';

let ledTo: string | null = null;

storage.subscribe(({ localSettings }) => {
  if (localSettings.selectedMachineIdFilter !== ledTo) ledTo = null;
});

/** A machine that the account does not have changes nothing. */
export function selectMachineOfConversation(machineId: string | null | undefined): void {
  const { machines, localSettings, applyLocalSettings } = storage.getState();
  if (!machineId || !machines.has(machineId) || machineId === localSettings.selectedMachineIdFilter) return;
  ledTo = machineId;
  applyLocalSettings({ selectedMachineIdFilter: machineId });
}

/** After such a switch the app must not go home, as it does after others: it would leave that conversation again. */
export function switchLeadsToConversation(machineId: string): boolean {
  return machineId === ledTo;
}
