/** The git status of one working directory at one moment. */
export type GitStatus = {
  /** Null when the head is detached. */
  branch: string | null;
  isDirty: boolean;
  modifiedCount: number;
  untrackedCount: number;
  stagedCount: number;
  stagedLinesAdded: number;
  stagedLinesRemoved: number;
  unstagedLinesAdded: number;
  unstagedLinesRemoved: number;
  linesAdded: number;
  linesRemoved: number;
  linesChanged: number;
  lastUpdatedAt: number;
  upstreamBranch: string | null;
  /** Absent without an upstream. */
  aheadCount?: number;
  behindCount?: number;
  stashCount?: number;
};
