/** Filters archived conversations by a search, and groups them by project. */
import { getSessionName } from '@/sync/session/sessionPresentation';
import type { IncomingSession } from '@/sync/store/types';
import { t } from '@/text';
import { CHAT_WORKDIR, isChatGroupKey, normalizeWorkdirKey } from '@/utils/chatWorkdir';

export type ArchivedThread = Pick<
  IncomingSession,
  'id' | 'metadata' | 'createdAt' | 'updatedAt' | 'lastUserMessageAt'
>;

export type ArchivedGroup = {
  /** The project's folder, or an empty string for conversations without one. */
  key: string;
  label: string;
  /** Sorted from newest to oldest. */
  threads: ArchivedThread[];
};

function archivedSortTime({ lastUserMessageAt, updatedAt, createdAt }: ArchivedThread): number {
  return lastUserMessageAt ?? updatedAt ?? createdAt ?? 0;
}

/** Searches the names of the conversations and the paths of their projects. */
export function filterArchivedThreads(threads: readonly ArchivedThread[], search: string): ArchivedThread[] {
  const query = search.trim().toLowerCase();
  if (!query) return [...threads];
  return threads.filter((thread) =>
    [getSessionName(thread), thread.metadata?.path ?? ''].some((text) => text.toLowerCase().includes(query)),
  );
}

export function groupArchivedThreads(
  threads: readonly ArchivedThread[],
  homeDir: string | null | undefined,
): ArchivedGroup[] {
  const byKey = new Map<string, ArchivedThread[]>();
  for (const thread of threads) {
    const folder = normalizeWorkdirKey(thread.metadata?.path, homeDir);
    const key = isChatGroupKey(folder) ? CHAT_WORKDIR : folder;
    const group = byKey.get(key);
    if (group) group.push(thread);
    else byKey.set(key, [thread]);
  }
  const groups = [...byKey].map(([key, unordered]) => ({
    key,
    label: groupLabel(key),
    threads: unordered.sort((a, b) => archivedSortTime(b) - archivedSortTime(a)),
  }));
  return groups.sort(
    (a, b) =>
      Number(a.key === '') - Number(b.key === '') ||
      newestTime(b) - newestTime(a) ||
      a.label.localeCompare(b.label),
  );
}

function newestTime({ threads: [newest] }: ArchivedGroup): number {
  return newest ? Math.max(0, archivedSortTime(newest)) : 0;
}

function groupLabel(key: string): string {
  if (key === CHAT_WORKDIR) return t('settingsArchivedThreads.chatsSection');
  return key ? dirName(key) : t('settingsArchivedThreads.ungroupedProject');
}

/** Returns the last folder of a path. */
export function dirName(path: string): string {
  const trimmed = path.replace(/\/+$/, '');
  return trimmed.slice(trimmed.lastIndexOf('/') + 1);
}
