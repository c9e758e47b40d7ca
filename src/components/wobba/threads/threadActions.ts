import { refreshWobbaThreads } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { createKeyedListeners } from '@/utils/listeners';

/** The persona that the threads belong to. Both ids are empty until they are known. */
export type ThreadScope = { machineId: string; wobbaId: string };

/** For pages whose address names the conversation that they show. */
export const threadClosed = createKeyedListeners<string>('threadClosed');

/** Closes the thread if a persona's home shows it. */
export function closeThread(threadId: string): void {
  const { openThread, setOpenThread } = useWobbaStore.getState();
  if (openThread?.threadId === threadId) setOpenThread(null);
  threadClosed.emit(threadId);
}

/** If this fails, the list stays as it is until the next refresh. */
export async function refreshThreads({ machineId, wobbaId }: ThreadScope): Promise<void> {
  if (machineId && wobbaId) await refreshWobbaThreads(machineId, wobbaId).catch(() => {});
}
