import { expect, test } from 'vitest';
import { ROOT, thread, XENA } from '@/sync/personas/personas.fixture';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { findThreads, type ThreadListInput, threadList, threadRowTitle } from './threadListModel';

const works = (threadId: string, workdir: string, more: Partial<WobbaThread> = {}): WobbaThread => ({
  ...thread(threadId),
  workdir,
  ...more,
});
const APP = '/home/ann/app';
const THREADS = [
  works('old', APP, { createdAt: 1 }),
  works('busy', '/home/ann/notes', { createdAt: 2, status: 'running' }),
  works('new', APP, { createdAt: 3, title: '**Plant** the beans', machine: 'Mini' }),
];

/** Returns each folder with the threads listed in it. */
function shown(input: Partial<ThreadListInput>) {
  const { groups, history } = threadList({
    threads: THREADS,
    touchedWorkspaces: [],
    messageTouches: [],
    wobba: { ...XENA, workdir: APP },
    showsHistory: false,
    ...input,
  });
  const folders = groups.map(({ repoKey, allThreads }) =>
    [repoKey, ...allThreads.map(({ threadId }) => threadId)].join(' '),
  );
  return [...folders, history.length];
}

test.each<[string, Partial<ThreadListInput>, (string | number)[]]>([
  ['only what runs, and the own folder', {}, ['~/notes busy', '~/app', 2]],
  ['also what is open', { openThreadId: 'old' }, ['~/notes busy', '~/app old', 1]],
  ['everything on demand', { showsHistory: true }, ['~/notes busy', '~/app old new', 2]],
  [
    'the open one in its place then',
    { showsHistory: true, openThreadId: 'new' },
    ['~/notes busy', '~/app old new', 1],
  ],
  [
    'all that a search found, and no other folder',
    { isSearch: true, threads: THREADS.slice(0, 1) },
    ['~/app old', 0],
  ],
  ['no folder of its own for the default persona', { wobba: { ...ROOT, workdir: APP } }, ['~/notes busy', 2]],
  ['nor beside a conversation of none', { wobba: null, sessionWorkdir: APP }, ['~/notes busy', 2]],
])('a list shows %s', (_, input, expected) => {
  expect(shown(input)).toEqual(expected);
});

test('a search matches displayed titles and folders, and lists the newest thread first', () => {
  const found = (query: string) => findThreads(THREADS, query).map(({ threadId }) => threadId);
  expect(['', 'plant the', 'mini', '/app', '**'].map(found)).toEqual([
    ['new', 'busy', 'old'],
    ['new'],
    ['new'],
    ['new', 'old'],
    [],
  ]);
  // The list shows the folder as seen from the home directory, wherever that is.
  const onServer = [works('site', '/root/site')];
  expect(['/root', '/srv'].map((home) => findThreads(onServer, '~/site', home).length)).toEqual([1, 0]);
});

test('a thread without a name is called a new chat', () => {
  const titles = ['新对话', ' ', '**Plant** the beans'].map((title) => threadRowTitle({ title }));
  expect(titles).toEqual(['New Chat', 'New Chat', 'Plant the beans']);
});
