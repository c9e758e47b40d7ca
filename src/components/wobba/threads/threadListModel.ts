/**
 * Determines what the lists of a persona's threads show. Threads are grouped by folder, and finished ones
 * appear only on demand.
 */
import { wholeThreadTitle } from '@/sync/personas/texts/threadTitle';
import type { TouchedWorkspace, WobbaRecord, WobbaThread } from '@/sync/personas/wobbaRecords';
import { formatThreadLocationLabel } from '@/sync/personas/workspaces/locationLabels';
import {
  buildWorkspaceTreeGroups,
  partitionWobbaThreads,
  type WorkspaceGroup,
} from '@/sync/personas/workspaces/workspaceTree';
import { threadDisplayTitle } from '@/sync/tasks/taskTitles';
import { t } from '@/text';
import { rememberEach, rememberLast } from '@/utils/remember';

export type ThreadListInput = {
  threads: readonly WobbaThread[];
  /** The folders that the machine reports. */
  touchedWorkspaces: readonly TouchedWorkspace[];
  /** The folders found in the main conversation's messages. */
  messageTouches: readonly TouchedWorkspace[];
  /** Null if the conversation belongs to no persona. */
  wobba: Pick<WobbaRecord, 'workdir' | 'isDefault'> | null;
  /** The conversation's folder, for a persona without a folder of its own. */
  sessionWorkdir?: string;
  homeDir?: string;
  showsHistory: boolean;
  /** This thread is listed as current, whatever its state. */
  openThreadId?: string | null;
  /** The threads are search results: all of them are shown, but no empty folders. */
  isSearch?: boolean;
};

export function threadList({
  threads,
  touchedWorkspaces,
  messageTouches,
  wobba,
  sessionWorkdir,
  homeDir,
  showsHistory,
  openThreadId,
  isSearch = false,
}: ThreadListInput): {
  groups: WorkspaceGroup[];
  /** The finished threads, which a button shows and hides. */
  history: readonly WobbaThread[];
} {
  const { current, history } = partitionWobbaThreads(threads, openThreadId);
  const folders = { touchedWorkspaces, messageTouches, wobbaWorkdir: wobba?.workdir || sessionWorkdir };
  const groupsOf = (listed: readonly WobbaThread[]) =>
    buildWorkspaceTreeGroups({
      threads: listed,
      ...(!isSearch && folders),
      isDefaultWobba: wobba?.isDefault ?? true,
      openThreadId,
      homeDir,
    });
  const listed = groupsOf(current);
  if (!showsHistory && !isSearch) return { groups: listed, history };

  // The earlier threads come between those that are listed already, and don't move them.
  const inUse = listed
    .filter(({ currentThreads, isGeneralFallback }) => currentThreads.length > 0 && !isGeneralFallback)
    .map(({ repoKey }) => repoKey);
  const all = groupsOf([...current, ...history]);
  const groups = [
    ...inUse.flatMap((key) => all.filter(({ repoKey }) => repoKey === key)),
    ...all.filter(({ repoKey }) => !inUse.includes(repoKey)),
  ];
  return { groups, history: isSearch ? [] : history };
}

/** Returns the running threads, those that wait for the user, and the open one. */
export function activeThreads(threads: readonly WobbaThread[], openThreadId: string | null): WobbaThread[] {
  return threads.filter(
    ({ status, threadId }) => status === 'running' || status === 'waiting' || threadId === openThreadId,
  );
}

/** Returns the threads whose title or folder contains the query, newest first. The query is in lower case. */
export function findThreads(threads: readonly WobbaThread[], query: string, homeDir?: string): WobbaThread[] {
  return threads
    .filter((thread) => !query || searchTextOf(thread)(homeDir).includes(query))
    .sort((a, b) => (b.createdAt ?? 0) - (a.createdAt ?? 0));
}

// Titles are expensive to compute, and this runs for all threads with every key that is typed.
const searchTextOf = rememberEach((thread: WobbaThread) =>
  rememberLast((homeDir: string | undefined) => {
    const { title, workdir, worktree, machine } = thread;
    const place = formatThreadLocationLabel({ machine, workdir, homeDir });
    return [wholeThreadTitle(title), place, workdir, worktree, machine].join('\n').toLowerCase();
  }),
);

/**
 * Returns the title as the thread's row shows it, and as it is renamed. Machines give new conversations a Chinese title, or
 * none.
 */
export function threadRowTitle(thread: Pick<WobbaThread, 'title' | 'createdAt'>): string {
  const title = threadDisplayTitle(thread, wholeThreadTitle).trim();
  return title || t('session.untitledChat');
}
