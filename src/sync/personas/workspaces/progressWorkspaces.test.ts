/*
 * Checks how a persona's tasks, threads and touched folders are grouped into one card for each
 * project. `build` makes the progress model from a partial response and hands it on with the
 * persona's own threads, and the tests then read the cards' names, counts and links to tasks.
 */
import { expect, test } from 'vitest';
import { buildProgressModel } from '../../tasks/workItemProgress';
import { item, response, thread } from '../../tasks/workItems.fixture';
import type { WobbaThread } from '../wobbaRecords';
import { buildProgressWorkspaces } from './progressWorkspaces';

const APP = '/home/ann/code/app';
const SITE = '/home/ann/code/site';

/**
 * The model and the thread map are left out because `build` derives both, which keeps them in step
 * with the work and the threads that a test gives.
 */
type Options = Omit<Parameters<typeof buildProgressWorkspaces>[0], 'model' | 'wobbaThreadById'>;

/**
 * Each known thread is entered under its own id and under every alias, so a task that names an
 * alias finds the same record.
 */
function build(work: object, { wobbaThreads = [], ...options }: Options = {}) {
  return buildProgressWorkspaces({
    model: buildProgressModel(response({ ...work }), 0),
    wobbaThreads,
    wobbaThreadById: new Map(
      wobbaThreads.flatMap((known) =>
        [known.threadId, ...(known.aliasIds ?? [])].map((id): [string, WobbaThread] => [id, known]),
      ),
    ),
    ...options,
  });
}

const counts = ({ cards }: ReturnType<typeof build>) =>
  cards.map(({ repoName, activeCount, totalCount }) => `${repoName} ${activeCount}/${totalCount}`);

// Tasks are counted once per project, not by their threads. For `site` these are `both`, `plain`
// and the unlinked `d`, of which `plain` is completed: 2/3. `both` is active there although its
// thread in `site` is closed, because another of its threads runs.
test('a task stands with every project that its threads worked in, a worktree with its repository', () => {
  const work = {
    items: [
      item('both', {
        threads: [
          thread('a', 'running', { workdir: `${APP}/.norvo/worktrees/fix` }),
          thread('b', 'closed', { workdir: SITE }),
          thread('c', 'closed', { workdir: APP }),
        ],
      }),
      item('plain', { todoStatus: 'completed' }),
    ],
    unlinked: { threads: [thread('d', 'handed_back', { workdir: SITE }), thread('e', 'closed')], cards: [] },
  };
  const built = build(work, { wobbaWorkdir: SITE });
  expect(counts(built)).toEqual(['site 2/3', 'app 1/1', '通用对话 0/1']);
  expect(built.itemRepoMap).toEqual(
    new Map([
      ['both', new Set(['~/code/app', '~/code/site'])],
      ['plain', new Set(['~/code/site'])],
    ]),
  );
  // A persona without a project of its own has its plain tasks with the work that has no folder.
  expect(counts(build(work, { wobbaWorkdir: SITE, isDefaultWobba: true }))).toEqual([
    'site 2/2',
    'app 1/1',
    '通用对话 0/2',
  ]);
});

// The task's thread `alias` has no folder, so it takes that of `listed`, which is then not added
// again as unlinked. `asking` belongs to no task, so it is added, and its waiting status counts as
// running.
test("the persona's list of threads fills in what the tasks leave out, and adds only the threads that they lack", () => {
  const known = (threadId: string, more: Partial<WobbaThread> = {}): WobbaThread => ({
    threadId,
    title: threadId,
    status: 'done',
    ...more,
  });
  const { cards } = build(
    { items: [item('task', { threads: [thread('alias', 'running')] })] },
    {
      wobbaThreads: [
        known('listed', { aliasIds: ['alias'], workdir: APP, workdirExists: false }),
        known('asking', { status: 'waiting', workdir: SITE, machine: 'mini' }),
      ],
    },
  );
  expect(cards).toMatchObject([
    { repoName: 'app', repoExists: false, repoOpenPath: APP, unlinkedThreads: [] },
    { repoName: 'site', repoOpenPath: null, activeCount: 1, unlinkedThreads: [{ state: 'running' }] },
  ]);
});

test('what the main conversation has touched shows too, with the latest file that it names', () => {
  const touch = (lastTouchedAtMs: number, lastFile?: string) => ({
    repoRoot: APP,
    touchCount: 1,
    exists: true,
    lastTouchedAtMs,
    lastFile,
  });
  const fileOf = (...touchedWorkspaces: ReturnType<typeof touch>[]) =>
    build({}, { touchedWorkspaces }).cards[0]?.mainTouch?.lastFile;
  // The touch at 9 is the latest but names no file, so the one at 6 decides, wherever it stands in
  // the list.
  expect(fileOf(touch(5, 'a'), touch(9), touch(6, 'b'), touch(2, 'c'))).toBe('b');
  expect(fileOf(touch(5))).toBeNull();
  expect(build({}, { touchedWorkspaces: [{ ...touch(1), repoRoot: '/tmp/x' }] }).cards).toEqual([]);
});
