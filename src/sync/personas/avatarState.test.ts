/*
 * Checks how session data becomes a persona's face: who is at work, which state follows, and what
 * is drawn at a given size. The functions take plain maps and lists, so each case builds its own
 * sessions.
 */
import { expect, test } from 'vitest';
import {
  avatarGeometry,
  type WobbaAvatarState,
  wobbaAvatarState,
  wobbaChildThinking,
  wobbaListIndicator,
  wobbaMainThinking,
  wobbaMascotKind,
  wobbaOwningSession,
} from './avatarState';
import { ROOT, THREADS, thread, XENA } from './personas.fixture';
import type { WobbaThreadStatus } from './wobbaRecords';

// Work outranks waiting: two open cards still give "working" once a thread runs. Among thread
// statuses only "running" matters.
test.each<[WobbaAvatarState, number, boolean, WobbaThreadStatus[]]>([
  ['idle', 0, false, []],
  ['waiting', 2, false, ['waiting', 'done', 'failed']],
  ['working', 2, false, ['done', 'running']],
  ['working', 2, true, []],
])(
  'it is %s with %i cards, its conversation at work: %s, threads %j',
  (state, pendingCards, mainThinking, threadStatuses) => {
    expect(wobbaAvatarState({ pendingCards, mainThinking, threadStatuses })).toBe(state);
  },
);

test('a conversation started from an earlier main conversation counts as its work', () => {
  const ids = ['xena-main', 'xena-old', ''];
  // The lineage wins over the owner, so asking for "other" finds no child, while "task", which has
  // no lineage, counts for its owner "root-main".
  const child = {
    id: 'child',
    projection: { lineage: { parentThreadId: 'xena-old' } },
    ownerSessionId: 'other',
  };
  const sessions = (mainThinking: boolean, childThinking: boolean) =>
    new Map([
      ['xena-main', { id: 'xena-main', thinking: mainThinking }],
      ['child', { ...child, thinking: childThinking }],
      ['task', { id: 'task', thinking: childThinking, ownerSessionId: 'root-main' }],
    ]);
  const thinking = (...args: Parameters<typeof wobbaMainThinking>) => [
    wobbaMainThinking(...args),
    wobbaChildThinking(...args),
  ];
  expect(thinking(sessions(false, true), ids)).toEqual([false, true]);
  expect(thinking(sessions(true, false), ids)).toEqual([true, false]);
  expect(thinking(sessions(true, true), ['root-main'])).toEqual([false, true]);
  expect(thinking(sessions(true, true), ['other'])).toEqual([false, false]);
  // Their agents wait for the user.
  expect(thinking(sessions(true, true), ids, ['xena-main', 'child'])).toEqual([false, false]);
});

test('a main conversation names its persona before a thread of the same id does', () => {
  // "xena-main" is also put among root's threads, but main conversations are looked up first.
  // Threads are matched by threadId alone, so "alias" finds nobody.
  const threads = new Map([
    ...THREADS,
    ['root', [thread('xena-main'), thread('root-task', 'alias')]] as const,
  ]);
  const ownerOf = (id: string | null) => wobbaOwningSession([ROOT, XENA], threads, id)?.id;
  expect(['xena-main', 'xena-old', 'root-task', 'alias', '', null].map(ownerOf)).toEqual([
    'xena',
    'xena',
    'root',
    undefined,
    undefined,
    undefined,
  ]);
});

test('the mascot moves where it is large enough and motion is wanted', () => {
  expect([18, 19, 19].map((size, index) => wobbaMascotKind(size, 'working', index === 1))).toEqual([
    'tiny',
    'still',
    'working',
  ]);
  expect(wobbaListIndicator('working', true)).toBe('static-ring');
  expect(wobbaListIndicator('waiting', false)).toBe('none');
  // The box is 10 + 2 × (2 + 1.5) = 17, and the mascot's inset is (17 − 10) / 2 = 3.5.
  expect(avatarGeometry(10)).toEqual({ box: 17, dot: 10, ringInset: 0, dotInset: 3.5 });
});
