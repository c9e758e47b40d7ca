import { sessionArchive } from '@/sync/ops/sessionLifecycle';
import { refreshWobbaThreads } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

type Owner = { machineId: string; wobbaId: string };

/** Ends and archives them one after another. One that can't be archived stays in the list. */
export async function archiveThreads(threadIds: readonly string[], owner: Owner): Promise<void> {
  for (const threadId of threadIds) {
    await sessionArchive(threadId);
    closeThread(threadId);
  }
  await refreshThreads(owner);
}

/** Takes the thread off the persona's home if it is shown there. */
export function closeThread(threadId: string): void {
  const { openThread, setOpenThread } = useWobbaStore.getState();
  if (openThread?.threadId === threadId) setOpenThread(null);
}

/** After a failure the persona's threads stay as they are until they are next read. */
export async function refreshThreads({ machineId, wobbaId }: Owner): Promise<void> {
  if (machineId && wobbaId) await refreshWobbaThreads(machineId, wobbaId).catch(() => {});
}
