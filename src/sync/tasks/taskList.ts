/**
 * What an agent is working on, as rows: the items of its plan, the threads that belong to none of them, and the decision
 * cards that belong to neither.
 */
import {
  coalesceProgressRepoRoot,
  resolveCanonicalWorkspaceRoot,
} from '../personas/workspaces/workspaceRoots';
import { displayTaskTitle } from './taskTitles';
import type {
  WobbaWorkItem,
  WobbaWorkItemDisplay,
  WobbaWorkItemsResponse,
  WorkItemCard,
  WorkItemThread,
} from './workItemRecords';

/**
 * The groups of a list come in this order, and the key type is taken from it, so a new group
 * starts here.
 */
export const TASK_GROUP_ORDER = ['needsYou', 'active', 'review', 'external', 'todo'] as const;

export type TaskGroupKey = (typeof TASK_GROUP_ORDER)[number];

type TaskRepo = { key: string; name: string; openPath: string | null };

export type TaskRow = {
  taskId: string;
  kind: 'item' | 'thread' | 'card';
  title: string;
  done: boolean;
  openCardCount: number;
  /**
   * Rows are sorted by this, the latest first. It is 0 when nothing in the row has a time.
   */
  activityAtMs: number;
  repo: TaskRepo | null;
  threads: readonly WorkItemThread[];
  cards: readonly WorkItemCard[];
  runningCount: number;
  /** What an item asks of the user. */
  ask: string | null;
  /** These two are set for items alone. */
  note: string | null;
  display: WobbaWorkItemDisplay | null;
};

export type TaskList = {
  open: readonly TaskRow[];
  /** The open rows by what they need; groups without rows are left out. */
  groups: readonly { key: TaskGroupKey; rows: readonly TaskRow[] }[];
  done: readonly TaskRow[];
  /** Every project, whichever is chosen. */
  repos: readonly TaskRepo[];
};

export type TaskListOptions = {
  /** Only the rows of this project. */
  repoKey?: string | null;
  homeDir?: string | null;
  /** The loaded pages beyond what the machine sent first. */
  extraDone?: readonly WobbaWorkItem[];
  extraClosedThreads?: readonly WorkItemThread[];
};

/**
 * Breaks ties between rows of equal time and sorts the projects by name.
 */
const collator = new Intl.Collator();

/**
 * The prefixes keep the ids of the three kinds apart, as an item and a thread may share a raw id.
 * The removal of a task strips 'item:' again, so the two must change together.
 */
export const itemTaskId = (todoId: string) => `item:${todoId}`;
export const threadTaskId = (threadId: string) => `thread:${threadId}`;
export const cardTaskId = (cardId: string) => `card:${cardId}`;

/**
 * Merges the loaded pages into the response, hands each card to its thread or to a row of its own,
 * builds all rows, and only then filters, sorts and groups them.
 */
export function buildTaskList(data: WobbaWorkItemsResponse, options: TaskListOptions = {}): TaskList {
  const { repoKey, homeDir = null, extraDone = [], extraClosedThreads = [] } = options;
  // The response comes first in both merges, so its copy wins over one from a page loaded
  // separately.
  const items = firstOfEach([...data.items, ...extraDone], ({ todoId }) => todoId);
  const threads = firstOfEach([...data.unlinked.threads, ...extraClosedThreads], ({ threadId }) => threadId);

  const cardsByThread = new Map(threads.map(({ threadId }): [string, WorkItemCard[]] => [threadId, []]));
  // This filter also fills `cardsByThread`: a card whose thread has a row is pushed there, and the
  // others remain loose. It has to run before the thread rows are built from those lists.
  const looseCards = data.unlinked.cards.filter((card) => {
    const gathered = cardsByThread.get(card.threadId ?? '');
    gathered?.push(card);
    return !gathered;
  });
  // Includes the threads inside items, so that a loose card can take its project from one. If an
  // id occurs twice, the unlinked thread replaces the item's.
  const threadsById = new Map(
    [...items.flatMap((item) => item.threads), ...threads].map((thread) => [thread.threadId, thread]),
  );

  const projects = createProjects(homeDir);
  const rows = [
    ...items.map((item) => itemTaskRow(item, projects)),
    ...threads.map((thread) => threadTaskRow(thread, cardsByThread.get(thread.threadId) ?? [], projects)),
    ...looseCards.map((card) => cardTaskRow(card, threadsById.get(card.threadId ?? ''), projects)),
  ];
  // Only `shown` is narrowed to the project; `rows` keeps them all, because the list of projects
  // is read from it. The id settles equal times, so the order does not depend on the input's.
  const shown = (repoKey ? rows.filter(({ repo }) => repo?.key === repoKey) : rows).sort(
    (a, b) => b.activityAtMs - a.activityAtMs || collator.compare(a.taskId, b.taskId),
  );
  const open = shown.filter(({ done }) => !done);
  return {
    open,
    groups: TASK_GROUP_ORDER.flatMap((key) => {
      // An empty array vanishes in `flatMap`, which drops the group.
      const grouped = open.filter((row) => taskGroupOf(row) === key);
      return grouped.length > 0 ? { key, rows: grouped } : [];
    }),
    done: shown.filter(({ done }) => done),
    repos: firstOfEach(
      rows.flatMap(({ repo }) => repo ?? []),
      ({ key }) => key,
    ).sort((a, b) => collator.compare(a.name, b.name)),
  };
}

function itemTaskRow(item: WobbaWorkItem, projects: Projects): TaskRow {
  const { todoId, title, createdAtMs, updatedAtMs, todoStatus, threads, cards, note, display } = item;
  // Whether an item is done follows from its status in the plan, not from `display`. Its own time
  // of change counts as activity next to that of its threads and cards.
  const row = taskRow(
    {
      taskId: itemTaskId(todoId),
      kind: 'item',
      title: displayTaskTitle(title, createdAtMs),
      done: todoStatus === 'completed',
      threads,
      cards,
      repo: projects.ofThreads(threads),
    },
    updatedAtMs,
  );
  // The item's own question comes first, then its note, blank texts being passed over. Outside
  // 'needs_you' a note is just a note.
  const ask = display === 'needs_you' ? item.ask?.trim() || note?.trim() || null : null;
  return { ...row, ask, note, display };
}

/**
 * Meant for open rows, which is what buildTaskList passes: a card lands in 'needsYou' without a
 * look at whether it is answered.
 */
export function taskGroupOf({ kind, threads, display }: TaskRow): TaskGroupKey {
  if (kind === 'card') return 'needsYou';
  if (kind === 'thread') return threads[0]?.state === 'handed_back' ? 'review' : 'active';
  // Running, failed, stopped and in-progress items all fall to 'active', as does one without a
  // display.
  switch (display) {
    case 'needs_you':
      return 'needsYou';
    case 'waiting_external':
      return 'external';
    case 'review':
    case 'todo':
      return display;
    default:
      return 'active';
  }
}

export function findTask({ open, done }: TaskList, taskId: string | null | undefined): TaskRow | null {
  return [...open, ...done].find((row) => row.taskId === taskId) ?? null;
}

export function threadActivityAt({
  lastActivityAtMs,
  lastMilestoneAtMs,
  createdAtMs,
}: WorkItemThread): number {
  // Missing times count as 0, so the creation time is the least this gives.
  return Math.max(lastActivityAtMs ?? 0, lastMilestoneAtMs ?? 0, createdAtMs);
}

export function cardActivityAt({ answeredAtMs, createdAtMs }: WorkItemCard): number {
  return Math.max(answeredAtMs ?? 0, createdAtMs);
}

/**
 * An open card keeps a closed thread among the open rows; otherwise its question would be hidden
 * under what is done.
 */
function threadTaskRow(thread: WorkItemThread, cards: WorkItemCard[], projects: Projects): TaskRow {
  return taskRow({
    taskId: threadTaskId(thread.threadId),
    kind: 'thread',
    title: displayTaskTitle(thread.title, thread.createdAtMs),
    done: thread.state === 'closed' && !cards.some(({ open }) => open),
    threads: [thread],
    cards,
    repo: projects.ofThreads([thread]),
  });
}

/** Its thread may be known from an item, which then shows the thread. */
function cardTaskRow(card: WorkItemCard, thread: WorkItemThread | undefined, projects: Projects): TaskRow {
  // The thread serves only to find the project. It stays out of `threads`, so the row neither
  // counts it as running nor takes its time.
  return taskRow({
    taskId: cardTaskId(card.cardId),
    kind: 'card',
    title: card.title,
    done: !card.open,
    threads: [],
    cards: [card],
    repo: thread ? projects.ofThreads([thread]) : null,
  });
}

/**
 * Fills in what all kinds share. The counts are 0 for a done row even if a thread still runs or a
 * card is open.
 */
function taskRow(
  row: Pick<TaskRow, 'taskId' | 'kind' | 'title' | 'done' | 'threads' | 'cards' | 'repo'>,
  changedAtMs = 0,
): TaskRow {
  const { done, threads, cards } = row;
  // Since `changedAtMs` is at least part of the maximum, a row without threads and cards gets 0 by
  // default, where an empty Math.max would give -Infinity.
  return {
    ...row,
    openCardCount: done ? 0 : cards.filter(({ open }) => open).length,
    runningCount: done ? 0 : threads.filter(({ state }) => state === 'running').length,
    activityAtMs: Math.max(changedAtMs, ...threads.map(threadActivityAt), ...cards.map(cardActivityAt)),
    ask: null,
    note: null,
    display: null,
  };
}

type Projects = ReturnType<typeof createProjects>;

/** Hundreds of threads work in a few folders, so each folder is looked at once. */
function createProjects(homeDir: string | null) {
  // null is an answer too: the folder belongs to no project. Only undefined means that it was not
  // looked at yet.
  const byFolder = new Map<string, TaskRepo | null>();

  function ofFolder(workdir: string, machine: string | undefined): TaskRepo | null {
    // The same path on two machines is two folders. A path can't contain the NUL character, so the
    // two parts can't run into each other.
    const key = `${machine ?? ''}\0${workdir}`;
    const known = byFolder.get(key);
    if (known !== undefined) return known;
    const root = coalesceProgressRepoRoot(resolveCanonicalWorkspaceRoot({ workdir, machine, homeDir }));
    const repo = root.isGeneralFallback
      ? null
      : { key: root.repoKey, name: root.repoName, openPath: root.repoOpenPath };
    byFolder.set(key, repo);
    return repo;
  }

  return {
    /** That of the latest thread that works in one. */
    ofThreads(threads: readonly WorkItemThread[]): TaskRepo | null {
      // Goes from the latest activity back and passes over threads without a folder or without a
      // project, so an older thread can still supply one.
      for (const { workdir, machine } of [...threads].sort(
        (a, b) => threadActivityAt(b) - threadActivityAt(a),
      )) {
        const repo = workdir ? ofFolder(workdir, machine) : null;
        if (repo) return repo;
      }
      return null;
    },
  };
}

/**
 * The first row of each key wins, and the rows keep the order in which their keys first came,
 * since a Map remembers insertion order.
 */
function firstOfEach<Row>(rows: readonly Row[], keyOf: (row: Row) => string): Row[] {
  const seen = new Map<string, Row>();
  for (const row of rows) {
    const key = keyOf(row);
    if (!seen.has(key)) seen.set(key, row);
  }
  return [...seen.values()];
}
