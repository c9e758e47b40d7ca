/** A persona's work by project: its tasks, its threads, and what it has done in the folder itself. */
import type { ProgressItem, ProgressModel } from '../../tasks/workItemProgress';
import type { WorkItemThread } from '../../tasks/workItemRecords';
import type { TouchedWorkspace, WobbaThread } from '../wobbaRecords';
import {
  coalesceProgressRepoRoot,
  resolveCanonicalWorkspaceRoot,
  type WorkspaceRoot,
} from './workspaceRoots';

export type ProgressWorkspace = WorkspaceRoot & {
  /** False while nothing says that the folder is there. */
  repoExists: boolean;
  /** What the main conversation has done there. */
  mainTouch: { lastFile: string | null; touchCount: number; lastTouchedAtMs: number } | null;
  items: readonly ProgressItem[];
  /** Threads that belong to none of the tasks. */
  unlinkedThreads: readonly WorkItemThread[];
  activeCount: number;
  totalCount: number;
};

export type ProgressWorkspaces = {
  cards: readonly ProgressWorkspace[];
  /** By a task's id, the keys of the projects that its threads worked in. */
  itemRepoMap: ReadonlyMap<string, ReadonlySet<string>>;
};

type Draft = Pick<ProgressWorkspace, 'repoExists' | 'mainTouch'> & {
  root: WorkspaceRoot;
  items: ProgressItem[];
  threads: WorkItemThread[];
};

type Place = { workdir?: string | null; machine?: string };

export function buildProgressWorkspaces({
  model: { groups, unlinked },
  doneRows = [],
  historyRows = [],
  wobbaThreads = [],
  wobbaThreadById,
  touchedWorkspaces = [],
  messageTouches = [],
  wobbaWorkdir,
  isDefaultWobba,
  homeDir,
}: {
  model: Pick<ProgressModel, 'groups' | 'unlinked'>;
  /** The finished tasks that the model lacks. */
  doneRows?: readonly ProgressItem[];
  /** The finished threads that the model lacks, while they are shown. */
  historyRows?: readonly WorkItemThread[];
  wobbaThreads?: readonly WobbaThread[];
  /** Each thread is listed under all of its ids. */
  wobbaThreadById: ReadonlyMap<string, WobbaThread>;
  /** As the machine reports them. */
  touchedWorkspaces?: readonly TouchedWorkspace[];
  /** As read from the messages of the main conversation. */
  messageTouches?: readonly TouchedWorkspace[];
  wobbaWorkdir?: string | null;
  isDefaultWobba?: boolean;
  homeDir?: string | null;
}): ProgressWorkspaces {
  const drafts = new Map<string, Draft>();
  const itemRepoMap = new Map<string, ReadonlySet<string>>();

  const rootOf = ({ workdir, machine }: Place) =>
    coalesceProgressRepoRoot(resolveCanonicalWorkspaceRoot({ workdir, machine, homeDir }));
  const draftOf = (root: WorkspaceRoot, repoExists: boolean): Draft => {
    const draft = drafts.get(root.repoKey) ?? { root, repoExists, mainTouch: null, items: [], threads: [] };
    drafts.set(root.repoKey, draft);
    if (draft.root.repoOpenPath === null) draft.root = root;
    draft.repoExists ||= repoExists;
    return draft;
  };
  /** The persona's list of threads may know more of one than the task does. */
  const draftOfThread = ({ threadId, workdir, machine }: WorkItemThread) => {
    const known = wobbaThreadById.get(threadId);
    const place = { workdir: workdir || known?.workdir, machine: machine || known?.machine };
    return draftOf(rootOf(place), known?.workdirExists !== false);
  };

  // The persona's own project has a card even while nothing happens there.
  const ownRoot = rootOf({ workdir: isDefaultWobba ? null : wobbaWorkdir });
  if (!ownRoot.isGeneralFallback) draftOf(ownRoot, true);

  for (const touch of [...touchedWorkspaces, ...messageTouches]) {
    const root = rootOf({ workdir: touch.repoRoot });
    if (root.isGeneralFallback) continue;
    const draft = draftOf(root, touch.exists);
    if (touch.touchCount > 0 || touch.lastFile) draft.mainTouch = mergedTouch(draft.mainTouch, touch);
  }

  const items = [...groups.flatMap((group) => group.items), ...doneRows];
  for (const entry of items) {
    const { todoId, threads } = entry.item;
    const homes = new Set(threads.length > 0 ? threads.map(draftOfThread) : [draftOf(ownRoot, true)]);
    for (const draft of homes) draft.items.push(entry);
    itemRepoMap.set(todoId, new Set([...homes].map(({ root }) => root.repoKey)));
  }

  const unlinkedById = new Map(
    [...unlinked.threads, ...historyRows].map((thread) => [thread.threadId, thread]),
  );
  for (const thread of unlinkedById.values()) draftOfThread(thread).threads.push(thread);

  const placed = new Set([
    ...items.flatMap(({ item }) => item.threads.map(({ threadId }) => threadId)),
    ...unlinkedById.keys(),
  ]);
  for (const thread of wobbaThreads) {
    const { threadId, aliasIds = [], workdirExists } = thread;
    if ([threadId, ...aliasIds].some((id) => placed.has(id))) continue;
    draftOf(rootOf(thread), workdirExists !== false).threads.push(asWorkItemThread(thread));
  }

  const cards = [...drafts.values()]
    .map(finished)
    .filter(({ isGeneralFallback, totalCount }) => !isGeneralFallback || totalCount > 0)
    .sort(
      (a, b) =>
        Number(a.isGeneralFallback) - Number(b.isGeneralFallback) ||
        b.activeCount - a.activeCount ||
        b.totalCount - a.totalCount ||
        a.repoLabel.localeCompare(b.repoLabel),
    );
  return { cards, itemRepoMap };
}

function finished({ root, repoExists, mainTouch, items, threads }: Draft): ProgressWorkspace {
  const activeItems = items.filter(({ display }) => display !== 'done');
  const activeThreads = threads.filter(({ state }) => state === 'running' || state === 'handed_back');
  return {
    ...root,
    repoExists,
    mainTouch,
    items,
    unlinkedThreads: threads,
    activeCount: activeItems.length + activeThreads.length,
    totalCount: items.length + threads.length,
  };
}

/** A later touch counts only if it names its file. */
function mergedTouch(
  current: ProgressWorkspace['mainTouch'],
  { lastFile, touchCount, lastTouchedAtMs }: TouchedWorkspace,
): ProgressWorkspace['mainTouch'] {
  if (!current) return { lastFile: lastFile || null, touchCount: Math.max(1, touchCount), lastTouchedAtMs };
  return lastFile && lastTouchedAtMs >= current.lastTouchedAtMs
    ? { ...current, lastFile, lastTouchedAtMs }
    : current;
}

function asWorkItemThread(thread: WobbaThread): WorkItemThread {
  const { threadId, title, agentId, summary, createdAt, workdir, worktree, machine } = thread;
  return {
    threadId,
    seq: 0,
    title,
    state: threadState(thread.status),
    agentId: agentId ?? 'worker',
    handbacks: 0,
    createdAtMs: createdAt ?? 0,
    summary: summary || null,
    workdir,
    worktree,
    machine,
  };
}

function threadState(status: WobbaThread['status']): WorkItemThread['state'] {
  switch (status) {
    case 'running':
    case 'waiting':
      return 'running';
    case 'failed':
    case 'stopped':
      return status;
    case 'done':
      return 'closed';
  }
}
