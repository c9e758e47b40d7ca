/*
 * Checks the routing decision as a table. Each row lays its changes over one base input and
 * compares the whole plan. The base input redirects to a persona's home, and the rows move it to
 * waiting, to the plain page or to the phone's home.
 */
import { expect, test } from 'vitest';
import { ROOT, storeSessions, THREADS, XENA } from '@/sync/personas/personas.fixture';
import { type SessionRouteInput, sessionRoutePlan } from './sessionRoutePlan';

/**
 * `side` has `xena-main` as its parent, which is how its row below ties it to Xena.
 */
const INPUT: SessionRouteInput = {
  id: 'xena-task',
  split: true,
  mode: 'wobba',
  hasTail: false,
  isGraceOver: false,
  machineId: undefined,
  wobbaMachineId: 'm',
  wobbas: [ROOT, XENA],
  rootWobbaId: null,
  threadsByWobba: THREADS,
  sessionsById: storeSessions({ id: 'side', parentSessionId: 'xena-main' }),
};

const toThread = {
  kind: 'reroute',
  href: '/wobba/xena',
  openThread: { wobbaId: 'xena', threadId: 'xena-task' },
};

// The grace time matters only where the plan would otherwise wait: with the personas loaded,
// `isGraceOver` still gives `toThread`.
test.each<[what: string, change: Partial<SessionRouteInput>, plan: object]>([
  ["a persona's thread shows in the persona's home", {}, toThread],
  ['so does it when the address names that machine', { machineId: 'm' }, toThread],
  [
    'a main conversation opens no thread',
    { id: 'root-main' },
    { kind: 'reroute', href: '/', openThread: null },
  ],
  ['an address that names another machine is left alone', { machineId: 'other' }, { kind: 'page' }],
  ['so is a conversation that belongs to no persona', { id: 'chat' }, { kind: 'page' }],
  [
    'what came out of its conversation follows it',
    { id: 'side' },
    { ...toThread, openThread: { wobbaId: 'xena', threadId: 'side' } },
  ],
  ['an earlier link of a chain is read where it stands', { hasTail: true }, { kind: 'page' }],
  ['also on a phone', { hasTail: true, split: false }, { kind: 'page' }],
  ['it waits for the machine to say whether it has personas', { mode: 'pending' }, { kind: 'resolving' }],
  ['but not for ever', { mode: 'pending', isGraceOver: true }, { kind: 'page' }],
  ['it waits for the list of personas', { wobbas: [] }, { kind: 'resolving' }],
  ['but not for ever either', { wobbas: [], isGraceOver: true }, { kind: 'page' }],
  ['a list that comes late still counts', { isGraceOver: true }, toThread],
  ['without personas there is only the page', { mode: 'legacy' }, { kind: 'page' }],
  ["a phone's home shows any conversation", { split: false }, { kind: 'phone-home', session: 'xena-task' }],
  [
    "and a persona's own one by its persona",
    { split: false, id: 'xena-old' },
    { kind: 'phone-home', session: '', wobba: 'xena' },
  ],
])('%s', (_, change, plan) => {
  // `toEqual` ignores keys that are undefined. The phone row for 'xena-task' can thus leave out
  // `wobba`, although the plan has that key with the value undefined.
  expect(sessionRoutePlan({ ...INPUT, ...change })).toEqual(plan);
});
