/** Brings a reloaded browser tab back to the thread that a persona's home showed there: no address names it. */
import { readTabMemory, writeTabMemory } from '@/platform/tabMemory';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { asJsonObject, parseJson } from '@/utils/json';
import { markOpenThreadHandoff } from './openThreadHandoff';

const KEY = 'norvo-open-thread';

/** For the whole run of the app. It must begin before the persona machine is known. */
export function keepOpenThreadAcrossReloads(): void {
  const { machineId: leftMachineId, wobbaId, threadId } = asJsonObject(parseJson(readTabMemory(KEY)));
  let left = typeof wobbaId === 'string' && typeof threadId === 'string' ? { wobbaId, threadId } : null;

  useWobbaStore.subscribe(({ machineId, openThread, setOpenThread }, before) => {
    if (machineId && left) {
      const thread = machineId === leftMachineId && !openThread ? left : null;
      left = null;
      if (thread) {
        markOpenThreadHandoff(thread);
        setOpenThread(thread);
        return;
      }
    }
    if (openThread !== before.openThread)
      writeTabMemory(KEY, openThread && JSON.stringify({ machineId, ...openThread }));
  });
}
