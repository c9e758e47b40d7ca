/** Finds a conversation in which nothing was said yet, so that "new chat" doesn't pile up empty ones. */
import { normalizeWorkdirKey } from '@/utils/chatWorkdir';
import { storage } from '../store/storage';
import type { Session, StorageState } from '../store/types';
import { getThreadVisibility } from './threadSurface';

/** The one used last, of this machine and directory. A conversation whose composer holds a text isn't empty. */
export function findReusableEmptyThread({
  machineId,
  workdir,
  isWanted = () => true,
}: {
  machineId: string;
  workdir: string;
  isWanted?: (threadId: string) => boolean;
}): Session | null {
  const state = storage.getState();
  const homeDir = state.machines.get(machineId)?.metadata?.homeDir;
  const key = normalizeWorkdirKey(workdir, homeDir);
  const threads = [...state.sessions.values()].filter((session) => {
    const { showInHistory, archived } = getThreadVisibility(session);
    return (
      session.metadata?.machineId === machineId &&
      showInHistory &&
      !archived &&
      normalizeWorkdirKey(session.metadata.path, homeDir) === key &&
      isEmpty(session, state) &&
      isWanted(session.id)
    );
  });
  return threads.sort((a, b) => usedAt(b) - usedAt(a))[0] ?? null;
}

function isEmpty({ id, seq, thinking, draft }: Session, state: StorageState): boolean {
  const isBusy = thinking || state.sessionLiveStream.get(id)?.active;
  const hasMessages =
    seq > 0 || state.sessionMessages.get(id)?.messages.length || state.sessionSubmissions.get(id)?.length;
  return !isBusy && !hasMessages && !draft;
}

function usedAt({ updatedAt, createdAt }: Session): number {
  return updatedAt || createdAt;
}
