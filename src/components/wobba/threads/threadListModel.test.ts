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
  works('new', APP, { createdAt: 3, title: '**Plant** the beans (March)', machine: 'Mini' }),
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
    'earlier ones below what was open',
    { showsHistory: true, openThreadId: 'new' },
    ['~/app new old', '~/notes busy', 1],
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

test('the earlier threads of a folder come in without moving it, however new they are', () => {
  const threads = [
    ...THREADS,
    works('slow', APP, { createdAt: 0, status: 'running' }),
    works('chat', '', { createdAt: 4, status: 'running' }),
  ];
  expect(shown({ threads })).toEqual(['~/notes busy', '~/app slow', '__general__ chat', 2]);
  expect(shown({ threads, showsHistory: true })).toEqual([
    '~/notes busy',
    '~/app slow old new',
    '__general__ chat',
    2,
  ]);
});

test('a search matches displayed titles and folders, and lists the newest thread first', () => {
  const found = (query: string) => findThreads(THREADS, query).map(({ threadId }) => threadId);
  expect(['', 'plant the', 'march', 'mini', '/app', '**'].map(found)).toEqual([
    ['new', 'busy', 'old'],
    ['new'],
    ['new'],
    ['new'],
    ['new', 'old'],
    [],
  ]);
  // The list shows the folder as seen from the home directory, wherever that is.
  const onServer = [works('site', '/root/site')];
  expect(['/root', '/srv'].map((home) => findThreads(onServer, '~/site', home).length)).toEqual([1, 0]);
});

test.each([
  ['新对话', 'New Chat'],
  [' ', 'New Chat'],
  ['# **Plant** the `beans`', 'Plant the beans'],
  ['Report (March)', 'Report (March)'],
  ['1. Fix the login (urgent!). Then\nread /etc/hosts', '1. Fix the login (urgent!). Then read /etc/hosts'],
])('a row drops no word of a title, and names a thread without one: %s', (title, shownTitle) => {
  expect(threadRowTitle({ title })).toBe(shownTitle);
});
