import { refreshWobbaThreads } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

/** Whose threads they are. Both are empty while they aren't known. */
export type ThreadScope = { machineId: string; wobbaId: string };

/** Takes the thread off the persona's home if it is shown there. */
export function closeThread(threadId: string): void {
  const { openThread, setOpenThread } = useWobbaStore.getState();
  if (openThread?.threadId === threadId) setOpenThread(null);
}

/** After a failure the persona's threads stay as they are until they are next read. */
export async function refreshThreads({ machineId, wobbaId }: ThreadScope): Promise<void> {
  if (machineId && wobbaId) await refreshWobbaThreads(machineId, wobbaId).catch(() => {});
}
