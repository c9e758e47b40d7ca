/** Reads what `git diff --numstat` prints: the changed lines of each file. */
import { LineParser } from './LineParser';

type FileNumStat = {
  /** As git printed it: in quotes where it has special characters, and a rename with an arrow. */
  file: string;
  changes: number;
  insertions: number;
  deletions: number;
  binary: boolean;
};

export type NumStatSummary = {
  files: FileNumStat[];
  insertions: number;
  deletions: number;
  changes: number;
  /** The number of files. */
  changed: number;
};

export type DiffStats = { added: number; removed: number; binary: boolean };

/**
 * A line is two counts and a name with tabs between them. The `s` flag lets the name hold a
 * carriage return, which the dot would otherwise refuse.
 */
const FILE_LINE = new LineParser<NumStatSummary>(
  /^(\d+|-)\t(\d+|-)\t(.+)$/s,
  (summary, [, added = '-', removed = '-', file = '']) => {
    // Git prints dashes instead of counts for a binary file, which then adds 0 to the totals but 1
    // to `changed`. Counts of 3 and 1 give 4 changes.
    const binary = added === '-' || removed === '-';
    const insertions = binary ? 0 : Number(added);
    const deletions = binary ? 0 : Number(removed);
    const changes = insertions + deletions;
    summary.files.push({ file, changes, insertions, deletions, binary });
    summary.insertions += insertions;
    summary.deletions += deletions;
    summary.changes += changes;
    summary.changed += 1;
  },
);

export function parseNumStat(output: string): NumStatSummary {
  // The line handler adds to the summary it is given, so a shared start value would carry totals
  // into the next call.
  const empty = { files: [], insertions: 0, deletions: 0, changes: 0, changed: 0 };
  return FILE_LINE.parse(empty, output.split('\n'));
}

export function createDiffStatsMap({ files }: NumStatSummary): ReadonlyMap<string, DiffStats> {
  const stats = new Map<string, DiffStats>();
  for (const { file, insertions, deletions, binary } of files) {
    // The key is the name as printed, so a quoted or renamed file isn't found by its plain path.
    stats.set(file, { added: insertions, removed: deletions, binary });
  }
  return stats;
}

export function mergeDiffSummaries(staged: NumStatSummary, unstaged: NumStatSummary) {
  return {
    stagedAdded: staged.insertions,
    stagedRemoved: staged.deletions,
    unstagedAdded: unstaged.insertions,
    unstagedRemoved: unstaged.deletions,
  };
}
