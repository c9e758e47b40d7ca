/** Finds a conversation in which nothing was said yet, so that "new chat" doesn't pile up empty ones. */
import { normalizeWorkdirKey } from '@/utils/chatWorkdir';
import { storage } from '../store/storage';
import type { Session, StorageState } from '../store/types';
import { shouldShowThreadInHistory } from './threadSurface';

/** The one used last, of this machine and directory. */
export function findReusableEmptyThread({
  machineId,
  workdir,
  excludeThreadId,
}: {
  machineId: string;
  workdir: string;
  excludeThreadId?: string;
}): Session | null {
  const state = storage.getState();
  const homeDir = state.machines.get(machineId)?.metadata?.homeDir;
  const key = normalizeWorkdirKey(workdir, homeDir);
  const threads = [...state.sessions.values()].filter(
    (session) =>
      session.id !== excludeThreadId &&
      session.metadata?.machineId === machineId &&
      shouldShowThreadInHistory(session) &&
      normalizeWorkdirKey(session.metadata.path, homeDir) === key &&
      isEmpty(session, state),
  );
  return threads.sort((a, b) => usedAt(b) - usedAt(a))[0] ?? null;
}

function isEmpty({ id, seq, thinking }: Session, state: StorageState): boolean {
  const isBusy = thinking || state.sessionLiveStream.get(id)?.active;
  return seq <= 0 && !isBusy && !state.sessionMessages.get(id)?.messages.length;
}

function usedAt({ updatedAt, createdAt }: Session): number {
  return updatedAt || createdAt;
}
