/**
 * The cost of a working tree with many changed files: from git's answer to the list on screen, and of pressing a file.
 */

import { registerPreviewGroup } from '@/components/fileCards/previewGroups';
import { changesRows, sectionEntries } from '@/components/files/changes/filesRows';
import { parseGitStatusFilesV2, parseLineCounts } from '@/sync/git/gitStatusFiles';
import { parseStatusSummaryV2 } from '@/sync/git/gitStatusParser';
import { parseGitStatusV2 } from '@/sync/git/gitStatusSync';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 15;
const FILES = 20_000;
const HASHES = `${'a'.repeat(40)} ${'b'.repeat(40)}`;

/** Every second file was staged and changed again. Every eighth has a Chinese name, which git escapes. */
function gitOutput(count: number) {
  const paths = Array.from({ length: count }, (_, n) => {
    const path = `src/area-${n >> 7}/part-${n >> 4}/module${n}`;
    return n % 8 === 0 ? `"${path}\\346\\226\\207\\344\\273\\266.ts"` : `${path}.ts`;
  });
  const status = paths.map(
    (path, n) => `1 ${n % 2 ? 'MM' : '.M'} N... 100644 100644 100644 ${HASHES} ${path}`,
  );
  const numstat = paths.map((path, n) => `${n % 50}\t${n % 7}\t${path}`).join('\n');
  return { status: ['# branch.head main', ...status].join('\n'), numstat };
}

/** Compares with a longer list: a shorter one fits into the memory for young objects, and costs less for each file. */
async function growth(prepare: (count: number) => () => unknown): Promise<string[]> {
  const ms = await medianMs(ROUNDS, prepare(FILES));
  return [`${ms.toFixed(0)} ms`, growthLine(ms, await medianMs(ROUNDS, prepare(4 * FILES)))];
}

export const measurements: Measurement[] = [
  {
    name: 'git: the status of 20,000 changed files read',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth((count) => {
        const { status } = gitOutput(count);
        return () => parseStatusSummaryV2(status);
      }),
  },
  {
    name: 'git: the changed lines of 20,000 files read',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth((count) => {
        const { numstat } = gitOutput(count);
        return () => parseLineCounts(`${numstat}\n---STAGED---\n${numstat}`);
      }),
  },
  {
    name: 'git: the rows of the list made from both',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth((count) => {
        const { status, numstat } = gitOutput(count);
        const summary = parseStatusSummaryV2(status);
        const counts = parseLineCounts(`${numstat}\n---STAGED---\n${numstat}`);
        return () => changesRows(parseGitStatusFilesV2(summary, counts));
      }),
  },
  {
    name: 'git: the numbers beside the composer for 20,000 files',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth((count) => {
        const { status, numstat } = gitOutput(count);
        return () => parseGitStatusV2(status, numstat, numstat);
      }),
  },
  {
    name: 'git: one of 20,000 changed files pressed',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth((count) => {
        const { unstagedFiles } = parseGitStatusFilesV2(parseStatusSummaryV2(gitOutput(count).status));
        return () => registerPreviewGroup(sectionEntries('session', unstagedFiles));
      }),
  },
];
