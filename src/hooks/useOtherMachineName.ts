import { machineInWords } from '@/sync/machines/machineInWords';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useStorage } from '@/sync/store/storage';

/** "Computer: …" for a page whose machine the sidebar doesn't name, since nothing else on screen would show it. */
export function useOtherMachineName(machineId: string | undefined): string | undefined {
  const words = useStorage((state) => machineInWords(state, machineId));
  const named = useWobbaMachineId();
  return named && named !== machineId && words ? words : undefined;
}
