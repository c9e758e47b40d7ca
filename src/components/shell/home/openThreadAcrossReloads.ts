/**
 * After a reload, a browser tab shows the same thread in a persona's home again. The thread has no address of
 * its own.
 */
import { markOpenThreadHandoff } from '@/components/navigation/openThreadHandoff';
import { readTabMemory, writeTabMemory } from '@/platform/tabMemory';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';
import { useGoneSessionsStore } from '@/sync/session/goneSessions';
import { asJsonObject, parseJson } from '@/utils/json';

const KEY = 'norvo-open-thread';

/** Call this once, before the first home renders. */
export function keepOpenThreadAcrossReloads(): void {
  const left = asJsonObject(parseJson(readTabMemory(KEY)));
  const { wobbaId, threadId } = left;
  let thread = typeof wobbaId === 'string' && typeof threadId === 'string' ? { wobbaId, threadId } : null;

  const restore = ({ machineId, openThread, setOpenThread }: WobbaStoreState) => {
    if (!machineId || !thread) return;
    const restored = thread;
    thread = null;
    if (machineId !== left.machineId || openThread) return;
    markOpenThreadHandoff(restored);
    setOpenThread(restored);
  };
  restore(useWobbaStore.getState());
  useWobbaStore.subscribe((state, before) => {
    restore(state);
    const { machineId, openThread } = state;
    if (openThread !== before.openThread)
      writeTabMemory(KEY, openThread && JSON.stringify({ machineId, ...openThread }));
  });
  // The home would otherwise show after every reload that this thread has been deleted.
  useGoneSessionsStore.subscribe(({ gone }) => {
    const { openThread } = useWobbaStore.getState();
    if (openThread && gone.has(openThread.threadId)) writeTabMemory(KEY, null);
  });
}
