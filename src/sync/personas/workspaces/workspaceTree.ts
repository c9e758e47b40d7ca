/** A persona's threads, grouped by the folders in which they work. */
import type { WobbaRecord, WobbaThread } from '../wobbaRecords';
import { newestTouch, type TouchedWorkspace } from './touchedWorkspaces';
import {
  foldWorkspaceHome,
  isInternalOrNoiseWorkspacePath,
  resolveCanonicalWorkspaceRoot,
  type WorkspaceRoot,
  withoutEnd,
} from './workspaceRoots';

type HomeDir = string | null | undefined;
type Threads = readonly WobbaThread[];
type Touches = readonly TouchedWorkspace[];

export type WorkspaceGroup = WorkspaceRoot & {
  /** False when this computer should have the folder and doesn't. */
  repoExists: boolean;
  /** What the persona has done there itself, apart from its threads. */
  mainTouch: { lastFile: string | null; touchCount: number; lastTouchedAtMs: number } | null;
  currentThreads: Threads;
  historyThreads: Threads;
  allThreads: Threads;
  /** 0 when nothing is known. */
  lastActivityAtMs: number;
};

type Bucket = {
  root: WorkspaceRoot;
  /** Threads on other machines say nothing about this computer's folder. */
  here: 'unknown' | 'missing' | 'exists';
  mainTouch: WorkspaceGroup['mainTouch'];
  threads: WobbaThread[];
  lastActivityAtMs: number;
};

/** Those at work come first, then the latest. The conversations without a folder stand last. */
export function buildWorkspaceTreeGroups({
  threads,
  touchedWorkspaces = [],
  messageTouches = [],
  wobbaWorkdir,
  isDefaultWobba,
  openThreadId,
  homeDir,
}: {
  threads: Threads;
  /** As the machine reports them. */
  touchedWorkspaces?: Touches;
  /** As read from the messages of the main conversation. */
  messageTouches?: Touches;
  wobbaWorkdir?: string | null;
  isDefaultWobba?: boolean;
  openThreadId?: string | null;
  homeDir?: HomeDir;
}): WorkspaceGroup[] {
  const buckets = new Map<string, Bucket>();

  const bucketOf = (root: WorkspaceRoot, here: Bucket['here']): Bucket => {
    let bucket = buckets.get(root.repoKey);
    if (!bucket) {
      bucket = { root, here, mainTouch: null, threads: [], lastActivityAtMs: 0 };
      buckets.set(root.repoKey, bucket);
    }
    if (bucket.root.repoOpenPath === null) bucket.root = { ...bucket.root, repoOpenPath: root.repoOpenPath };
    if (here === 'exists' || bucket.here === 'unknown') bucket.here = here;
    return bucket;
  };
  const rootOf = (workdir: string | null | undefined, machine?: string) =>
    resolveCanonicalWorkspaceRoot({ workdir, machine, homeDir });

  // The persona's own project has a group even while nothing happens there.
  const ownRoot = rootOf(isDefaultWobba ? null : wobbaWorkdir);
  if (!ownRoot.isGeneralFallback) bucketOf(ownRoot, 'exists');

  for (const touch of [...touchedWorkspaces, ...messageTouches]) {
    const root = rootOf(touch.repoRoot);
    if (root.isGeneralFallback) continue;
    const bucket = bucketOf(root, touch.exists ? 'exists' : 'missing');
    if (touch.touchCount > 0 || touch.lastFile) bucket.mainTouch = mergedTouch(bucket.mainTouch, touch);
    bucket.lastActivityAtMs = Math.max(bucket.lastActivityAtMs, touch.lastTouchedAtMs);
  }

  for (const thread of threads) {
    const isHere = !thread.machine?.trim();
    const here = thread.workdirExists === false ? 'missing' : 'exists';
    const bucket = bucketOf(rootOf(thread.workdir, thread.machine), isHere ? here : 'unknown');
    bucket.threads.push(thread);
    bucket.lastActivityAtMs = Math.max(bucket.lastActivityAtMs, thread.createdAt ?? 0);
  }

  return [...buckets.values()]
    .map(({ root, here, mainTouch, threads: allThreads, lastActivityAtMs }): WorkspaceGroup => {
      const { current, history } = partitionWobbaThreads(allThreads, openThreadId);
      return {
        ...root,
        repoExists: here !== 'missing',
        mainTouch,
        currentThreads: current,
        historyThreads: history,
        allThreads,
        lastActivityAtMs,
      };
    })
    .sort(
      (a, b) =>
        Number(a.isGeneralFallback) - Number(b.isGeneralFallback) ||
        Number(b.currentThreads.length > 0) - Number(a.currentThreads.length > 0) ||
        b.lastActivityAtMs - a.lastActivityAtMs ||
        a.repoLabel.localeCompare(b.repoLabel),
    );
}

/** Current threads are those at work, and the one that the user has open. */
export function partitionWobbaThreads(threads: Threads, openThreadId?: string | null) {
  const isCurrent = ({ status, threadId }: WobbaThread) => status === 'running' || threadId === openThreadId;
  return {
    current: threads.filter(isCurrent),
    history: threads.filter((thread) => !isCurrent(thread)),
  };
}

/** What a search for a persona looks through, each folder as written and as seen from the home directory. */
export function collectWobbaSearchablePaths({
  wobba,
  touchedWorkspaces = [],
  threads = [],
  homeDir,
}: {
  wobba: Pick<WobbaRecord, 'isDefault' | 'workdir'>;
  touchedWorkspaces?: Touches;
  threads?: Threads;
  homeDir?: HomeDir;
}): string[] {
  const folders = [
    wobba.isDefault ? null : wobba.workdir,
    ...touchedWorkspaces.map(({ repoRoot }) => repoRoot),
    ...threads.map(({ workdir }) => workdir),
  ];
  const paths = folders.flatMap((folder) =>
    folder && !isInternalOrNoiseWorkspacePath(folder, homeDir)
      ? [withoutEnd(folder), foldWorkspaceHome(folder, homeDir)]
      : [],
  );
  return [...new Set(paths)];
}

/** The grouping is explained only once a persona has worked in a folder. */
export function shouldShowWorkspaceAggregationOnboarding({
  seen,
  wobbas,
  threadsByWobba,
  touchedWorkspacesByWobba,
  homeDir,
}: {
  seen: boolean;
  wobbas: readonly WobbaRecord[];
  threadsByWobba: ReadonlyMap<string, Threads>;
  touchedWorkspacesByWobba: ReadonlyMap<string, Touches>;
  homeDir?: HomeDir;
}): boolean {
  if (seen) return false;
  const isProject = (folder: string | undefined) => !isInternalOrNoiseWorkspacePath(folder, homeDir);
  return (
    wobbas.some(({ isDefault, workdir }) => !isDefault && isProject(workdir)) ||
    [...touchedWorkspacesByWobba.values()].some((touches) =>
      touches.some(({ repoRoot }) => isProject(repoRoot)),
    ) ||
    [...threadsByWobba.values()].some((threads) => threads.some(({ workdir }) => isProject(workdir)))
  );
}

export function formatThreadScopedBadges({ machine }: Pick<WobbaThread, 'machine'>) {
  return { machineBadge: machine?.trim() || null };
}

/** The machine and the conversation count the same touches, so their counts are not added. */
function mergedTouch(
  current: WorkspaceGroup['mainTouch'],
  touch: TouchedWorkspace,
): WorkspaceGroup['mainTouch'] {
  const { lastFile, lastTouchedAtMs } = current ? newestTouch(current, touch) : touch;
  return {
    lastFile: lastFile || null,
    touchCount: Math.max(current?.touchCount ?? 1, touch.touchCount),
    lastTouchedAtMs,
  };
}
