/** What the lists of a persona's threads show: them by the folders in which they work, the finished ones only on demand. */
import { threadTitleFromText } from '@/sync/personas/texts/threadTitle';
import type { TouchedWorkspace, WobbaRecord, WobbaThread } from '@/sync/personas/wobbaRecords';
import { formatThreadLocationLabel } from '@/sync/personas/workspaces/locationLabels';
import {
  buildWorkspaceTreeGroups,
  partitionWobbaThreads,
  type WorkspaceGroup,
} from '@/sync/personas/workspaces/workspaceTree';
import { isUntitledChatSentinel } from '@/sync/session/untitledChat';
import { threadDisplayTitle } from '@/sync/tasks/taskTitles';
import { t } from '@/text';
import { rememberEach } from '@/utils/remember';

export type ThreadListInput = {
  threads: readonly WobbaThread[];
  /** As the machine tells them. */
  touchedWorkspaces: readonly TouchedWorkspace[];
  /** As the main conversation shows them. */
  messageTouches: readonly TouchedWorkspace[];
  /** Null beside a conversation that is no persona's. */
  wobba: Pick<WobbaRecord, 'workdir' | 'isDefault'> | null;
  /** Where the conversation works, for a persona without a folder of its own. */
  sessionWorkdir?: string;
  homeDir?: string;
  showsHistory: boolean;
  /** It counts as current, whatever it does. */
  openThreadId?: string | null;
  /** The threads are what a search has found: all of them show, and no folder without one. */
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
  const showsAll = showsHistory || isSearch;
  // Where all threads show, the one that is opened keeps its place: its row would leave the pointer that has pressed it.
  const keptInSight = showsAll ? null : openThreadId;
  const { current, history } = partitionWobbaThreads(threads, keptInSight);
  const folders = { touchedWorkspaces, messageTouches, wobbaWorkdir: wobba?.workdir || sessionWorkdir };
  const groups = buildWorkspaceTreeGroups({
    threads: showsAll ? [...current, ...history] : current,
    ...(!isSearch && folders),
    isDefaultWobba: wobba?.isDefault ?? true,
    openThreadId: keptInSight,
    homeDir,
  });
  return { groups, history: isSearch ? [] : partitionWobbaThreads(threads, openThreadId).history };
}

/** Those at work, those that wait for the user, and the one that is open. */
export function activeThreads(threads: readonly WobbaThread[], openThreadId: string | null): WobbaThread[] {
  return threads.filter(
    ({ status, threadId }) => status === 'running' || status === 'waiting' || threadId === openThreadId,
  );
}

/** Those whose title or place contains the text, which is in lower case; the newest first. */
export function findThreads(threads: readonly WobbaThread[], query: string): WobbaThread[] {
  return threads
    .filter((thread) => !query || searchTextOf(thread).includes(query))
    .sort((a, b) => (b.createdAt ?? 0) - (a.createdAt ?? 0));
}

// Titles are costly to make, and each key that is typed asks for all of them.
const searchTextOf = rememberEach((thread: WobbaThread) => {
  const { title, workdir, worktree, machine } = thread;
  return [threadTitleFromText(title) || title, formatThreadLocationLabel(thread), workdir, worktree, machine]
    .join('\n')
    .toLowerCase();
});

/** As its row names it. Machines give new conversations a name in Chinese, or none. */
export function threadRowTitle(thread: Pick<WobbaThread, 'title' | 'createdAt'>): string {
  const title = threadDisplayTitle(thread, threadTitleFromText).trim();
  return title && !isUntitledChatSentinel(title) ? title : t('session.untitledChat');
}
