/** Reads what `git status --porcelain=v2 --branch` prints. Paths stay as git prints them, in quotes where it adds some. */
import { LineParser } from './LineParser';

export type GitStatusEntry = {
  /** One character for the change in the index, "." for none. */
  index: string;
  /** The same for the working tree. */
  working_dir: string;
  submoduleState: string;
  modeHead: string;
  modeIndex: string;
  modeWorktree: string;
  hashHead: string;
  hashIndex: string;
  renameScore?: number;
  /** The path from which a file was renamed or copied. */
  from?: string;
  path: string;
};

type Branch = { oid?: string; head?: string; upstream?: string; ahead?: number; behind?: number };

/** The sets keep the order of the output. */
export type GitStatusSummary = {
  files: GitStatusEntry[];
  staged: Set<string>;
  modified: Set<string>;
  created: Set<string>;
  deleted: Set<string>;
  renamed: Set<string>;
  conflicted: Set<string>;
  /** A folder ends in "/". */
  not_added: Set<string>;
  ignored: Set<string>;
  branch: Branch;
  stashCount?: number;
};

/** The whole line first, then what the pattern captures. */
type Match = readonly string[];

const STATUS = '(.)(.) (.{4})';
const MODE = '(\\d{6})';
const HASH = '([0-9a-f]+)';
const ORDINARY = `${STATUS} ${MODE} ${MODE} ${MODE} ${HASH} ${HASH}`;
const UNMERGED = `${STATUS} ${MODE} ${MODE} \\d{6} ${MODE} ${HASH} ${HASH} [0-9a-f]+`;

const line = (pattern: string, apply: (summary: GitStatusSummary, match: Match) => void) =>
  new LineParser(new RegExp(`^${pattern}$`, 's'), apply);

/** By the first character of a line. */
const LINES = new Map([
  ['1', line(`1 ${ORDINARY} (.+)`, addOrdinary)],
  ['2', line(`2 ${ORDINARY} [RC](\\d{1,3}) ([^\\t]+)\\t(.+)`, addRenamed)],
  ['u', line(`u ${UNMERGED} (.+)`, addOrdinary)],
  ['?', line('\\? (.+)', ({ not_added }, [, path = '']) => not_added.add(path))],
  ['!', line('! (.+)', ({ ignored }, [, path = '']) => ignored.add(path))],
  ['#', line('# (\\S+) (.+)', readHeader)],
]);

export function parseStatusSummaryV2(output: string): GitStatusSummary {
  const summary: GitStatusSummary = {
    files: [],
    staged: new Set(),
    modified: new Set(),
    created: new Set(),
    deleted: new Set(),
    renamed: new Set(),
    conflicted: new Set(),
    not_added: new Set(),
    ignored: new Set(),
    branch: {},
  };
  for (const text of output.split('\n')) LINES.get(text.charAt(0))?.parse(summary, [text]);
  return summary;
}

function readHeader(summary: GitStatusSummary, [, name, value = '']: Match): void {
  const { branch } = summary;
  switch (name) {
    case 'branch.oid':
      branch.oid = value;
      break;
    case 'branch.head':
      branch.head = value;
      break;
    case 'branch.upstream':
      branch.upstream = value;
      break;
    case 'branch.ab': {
      const [, ahead, behind] = /^\+(\d+) -(\d+)$/.exec(value) ?? [];
      if (ahead !== undefined) Object.assign(branch, { ahead: Number(ahead), behind: Number(behind) });
      break;
    }
    case 'stash':
      if (/^\d+$/.test(value)) summary.stashCount = Number(value);
  }
}

function addOrdinary(summary: GitStatusSummary, match: Match): void {
  addEntry(summary, entryOf(match));
}

function addRenamed(summary: GitStatusSummary, match: Match): void {
  const [, , , , , , , , , score, path = '', from] = match;
  addEntry(summary, { ...entryOf(match), renameScore: Number(score), from, path });
}

/** An unmerged file has the modes and hashes of its first two stages in these places. */
function entryOf(match: Match): GitStatusEntry {
  // Not by `slice` or a rest element: these are slow on the match of a regular expression.
  const at = (group: number) => match[group] ?? '';
  return {
    index: at(1),
    working_dir: at(2),
    submoduleState: at(3),
    modeHead: at(4),
    modeIndex: at(5),
    modeWorktree: at(6),
    hashHead: at(7),
    hashIndex: at(8),
    path: at(9),
  };
}

function addEntry(summary: GitStatusSummary, entry: GitStatusEntry): void {
  summary.files.push(entry);
  categorizeFileV2(summary, entry);
}

export function isStagedChange({ index }: GitStatusEntry): boolean {
  return !' .?'.includes(index);
}

export function isWorkingTreeChange({ working_dir }: GitStatusEntry): boolean {
  return !' .'.includes(working_dir);
}

function categorizeFileV2(summary: GitStatusSummary, entry: GitStatusEntry): void {
  const { path } = entry;
  if (isStagedChange(entry)) {
    summary.staged.add(path);
    if (entry.index === 'A') summary.created.add(path);
    else listFor(summary, entry.index)?.add(path);
  }
  if (!isWorkingTreeChange(entry)) return;
  if (entry.working_dir === '?') summary.not_added.add(path);
  else listFor(summary, entry.working_dir)?.add(path);
}

function listFor(summary: GitStatusSummary, status: string): Set<string> | null {
  switch (status) {
    case 'M':
      return summary.modified;
    case 'D':
      return summary.deleted;
    case 'R':
    case 'C':
      return summary.renamed;
    case 'U':
      return summary.conflicted;
    default:
      return null;
  }
}

/** Null when the head is detached. */
export function getCurrentBranchV2({ branch: { head } }: GitStatusSummary): string | null {
  return head === undefined || head === '(detached)' || head === '(initial)' ? null : head;
}

export function getStatusCountsV2({ files, staged, modified, not_added, conflicted }: GitStatusSummary) {
  return {
    staged: staged.size,
    modified: modified.size,
    untracked: not_added.size,
    conflicted: conflicted.size,
    total: files.length + not_added.size,
  };
}

/** Null without an upstream. */
export function getTrackingInfoV2({ branch }: GitStatusSummary): { ahead: number; behind: number } | null {
  return branch.upstream ? { ahead: branch.ahead ?? 0, behind: branch.behind ?? 0 } : null;
}

export function isDirtyV2({ files, not_added }: GitStatusSummary): boolean {
  return files.length > 0 || not_added.size > 0;
}
