/*
 * Checks the readers of git's output, first on hand-written porcelain v2 and numstat text, then on
 * what a real git prints in a temporary repository. The small builders below supply status lines
 * to `parseStatusSummaryV2`, and the summary goes on to the functions that derive branch, counts
 * and file rows from it. The last test needs git and `/bin/sh`, and puts a session into the shared
 * storage, because `getGitStatusFiles` looks up the folder there.
 */
import { execFile } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { getGitStatusFiles, parseGitStatusFilesV2 } from './gitStatusFiles';
import { getCurrentBranchV2, getTrackingInfoV2, isDirtyV2, parseStatusSummaryV2 } from './gitStatusParser';
import { parseGitStatusV2 } from './gitStatusSync';
import { parseNumStat } from './numStatParser';

const HASHES = `${'a'.repeat(40)} ${'b'.repeat(40)}`;
/**
 * `status` is two characters, index first and working tree second. "N..." fills the four
 * characters that the pattern expects after them.
 */
const ordinary = (status: string, path: string) => `1 ${status} N... 100644 100644 100644 ${HASHES} ${path}`;
/**
 * A tab parts the new path from the old one, so the first must come out as `path` and the second
 * as `from`.
 */
const renamed = `2 R. N... 100644 100644 100644 ${HASHES} R100 new.txt\told.txt`;
/**
 * This line has one mode and one hash more than an ordinary one. The pattern matches both without
 * capturing them, so the path is still group 9.
 */
const unmerged = `u UU N... 100644 100644 100644 100644 ${HASHES} ${'c'.repeat(40)} both.txt`;

// Each row names just the sets that its line fills. "AM" is in three of them, since index and
// working tree are sorted separately, while "MM" puts its path into `modified` once. The garbled
// line starts with a known character but fails the whole pattern, so it adds nothing.
it.each([
  [ordinary('.M', 'a b'), { modified: ['a b'] }],
  [ordinary('AM', 'a'), { staged: ['a'], created: ['a'], modified: ['a'] }],
  [ordinary('MM', 'a'), { staged: ['a'], modified: ['a'] }],
  [ordinary('D.', 'a'), { staged: ['a'], deleted: ['a'] }],
  [renamed, { staged: ['new.txt'], renamed: ['new.txt'] }],
  [unmerged, { staged: ['both.txt'], conflicted: ['both.txt'] }],
  ['? new/', { not_added: ['new/'] }],
  ['! dist/', { ignored: ['dist/'] }],
  ['1 .M garbled', {}],
])('sorts %s', (line, expected) => {
  const { files, branch, ...lists } = parseStatusSummaryV2(`${line}\n`);
  // Empty sets are dropped, so a path that lands in an unexpected set fails the comparison too.
  const filled = Object.entries(lists).flatMap(([name, paths]) =>
    paths instanceof Set && paths.size > 0 ? [[name, [...paths]]] : [],
  );
  expect(Object.fromEntries(filled)).toEqual(expected);
});

// Without an upstream there is no tracking, even if counts are given, as in the detached case.
// With an upstream but no counts, both are 0. The ignored "x" must not make the folder dirty.
it.each([
  ['', null, null],
  ['# branch.head (detached)\n# branch.ab +1 -2', null, null],
  [
    '# branch.oid (initial)\n# branch.head main\n# branch.upstream origin/main',
    'main',
    { ahead: 0, behind: 0 },
  ],
  ['# branch.head main\n# branch.upstream o/m\n# branch.ab +12 -3\n! x', 'main', { ahead: 12, behind: 3 }],
])('reads the branch of %j', (output, branch, tracking) => {
  const summary = parseStatusSummaryV2(output);
  expect([getCurrentBranchV2(summary), getTrackingInfoV2(summary)]).toEqual([branch, tracking]);
  expect(isDirtyV2(summary)).toBe(false);
});

it('counts the lines of a numstat, and binary files without any', () => {
  // The first path contains a tab and must stay whole. The binary file adds to `changed` but not
  // to the lines, so 3 + 1 gives 4 changes in 2 files; the separator line counts as nothing.
  const { files, ...totals } = parseNumStat('3\t1\ta\tb\n-\t-\tlogo.png\n---STAGED---\n');
  expect(totals).toEqual({ insertions: 3, deletions: 1, changes: 4, changed: 2 });
  expect(files.map(({ file, binary }) => [file, binary])).toEqual([
    ['a\tb', false],
    ['logo.png', true],
  ]);
});

it('combines the output of git into one record', () => {
  const status = `# branch.head main\n# stash 2\n${ordinary('MM', 'a')}\n? b\n`;
  // The unstaged numstat comes before the staged one. `linesChanged` sums both: 2 + 1 + 5 + 0 = 8.
  expect(parseGitStatusV2(status, '2\t1\ta', '5\t0\ta')).toMatchObject({
    branch: 'main',
    isDirty: true,
    modifiedCount: 1,
    untrackedCount: 1,
    stagedCount: 1,
    stagedLinesAdded: 5,
    unstagedLinesAdded: 2,
    unstagedLinesRemoved: 1,
    linesChanged: 8,
    upstreamBranch: null,
    aheadCount: undefined,
    stashCount: 2,
  });
});

it('lists a conflict in both sections, and no repository inside this one', () => {
  // "UU" marks a change in both columns, and "U" has no status of its own, so it becomes
  // "modified" twice. The quoted folder ends in a quote character, so its slash is found only
  // after unquoting.
  const { stagedFiles, unstagedFiles } = parseGitStatusFilesV2(
    parseStatusSummaryV2(`${unmerged}\n? "\\346\\226\\207/"\n? lib/`),
  );
  expect([stagedFiles, unstagedFiles].map((files) => files.map(({ status }) => status))).toEqual([
    ['modified'],
    ['modified'],
  ]);
});

it('finds the changed files of a folder inside a repository, whatever their names', async () => {
  const repository = mkdtempSync(join(tmpdir(), 'git-files-'));
  onTestFinished(() => rmSync(repository, { recursive: true, maxRetries: 10 }));
  const folder = join(repository, 'app');
  const shell = async (command: string, cwd = folder) => {
    // A commit needs an identity, and these variables spare the test from depending on the git
    // settings of the computer.
    const author = {
      GIT_AUTHOR_NAME: 'a',
      GIT_AUTHOR_EMAIL: 'a',
      GIT_COMMITTER_NAME: 'a',
      GIT_COMMITTER_EMAIL: 'a',
    };
    const env = { ...process.env, ...author };
    return promisify(execFile)('/bin/sh', ['-c', command], { cwd, env });
  };
  const write = (name: string, text: string) => writeFileSync(join(folder, name), text);
  mkdirSync(join(folder, 'sub'), { recursive: true });
  write('文件.txt', 'one\n');
  write('sub/x.txt', 'one\n');
  write('old.txt', 'one\ntwo\n');
  await shell('git init -q . && git add . && git commit -qm one', repository);
  write('文件.txt', 'one\ntwo\n');
  write('sub/x.txt', 'two\n');
  // Staging between the two writes gives `sub/x.txt` three states: "one" in the last commit, "two"
  // in the index, and "two", "three" in the working tree.
  await shell('git add sub && git mv old.txt new.txt');
  write('sub/x.txt', 'two\nthree\n');
  write('a "b"\t\\🌱\n.txt', '');
  storage.getState().applySessions([sessionRow({ id: 's', metadata: { path: folder, host: 'h' } })]);

  // A command that exits with an error rejects here, so the fixed success values are reached only
  // when it has worked.
  const found = await getGitStatusFiles('s', async (_id, { command, cwd }) => ({
    ...(await shell(command, cwd)),
    success: true,
    exitCode: 0,
  }));
  const row = ({
    fullPath,
    status,
    linesAdded,
    linesRemoved,
    oldPath,
  }: NonNullable<typeof found>['stagedFiles'][0]) =>
    [fullPath, status, linesAdded, linesRemoved, oldPath].filter((value) => value !== undefined);
  expect(found?.stagedFiles.map(row)).toEqual([
    ['new.txt', 'renamed', 0, 0, 'old.txt'],
    ['sub/x.txt', 'modified', 1, 1],
  ]);
  // Unstaged counts are taken against the last commit, not the index: `sub/x.txt` shows 2 added
  // and 1 removed, where a comparison with the index would give 1 and 0.
  expect(found?.unstagedFiles.map(row)).toEqual([
    ['sub/x.txt', 'modified', 2, 1],
    ['文件.txt', 'modified', 1, 0],
    ['a "b"\t\\🌱\n.txt', 'untracked', 0, 0],
  ]);
  expect(found?.unstagedFiles[0]).toMatchObject({ fileName: 'x.txt', filePath: 'sub' });
});
