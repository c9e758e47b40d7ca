/*
 * Feeds raw notification data through parsing and deciding in one go, then compares the outcome
 * with a table of cases. The two fixture personas, their threads and three stored sessions are
 * shared by the whole table, so a case states only what differs from a phone on its settings
 * screen with everything loaded. A second, smaller table holds the data from which nothing may
 * open.
 */
import { expect, test } from 'vitest';
import { ROOT, storeSessions, THREADS, XENA } from './personas.fixture';
import { type PushOpenInput, parsePushOpenPayload, pushOpenDecision } from './pushOpen';

/**
 * Without a projection, `chat` counts as a top-level chat. `fork` fails that test by its lineage
 * kind, and `child` has one of Xena's main conversations as its parent, so neither may be taken
 * for a chat of nobody.
 */
const sessionsById = storeSessions(
  { id: 'chat' },
  { id: 'fork', projection: { lineage: { kind: 'fork' } } },
  { id: 'child', parentSessionId: 'xena-main' },
);

function decide(data: object, change: Partial<PushOpenInput> = {}) {
  const payload = parsePushOpenPayload(data);
  const loaded = { wobbas: [ROOT, XENA], wobbasLoaded: true, threadsByWobba: THREADS, threadsLoaded: true };
  // At `/settings` no conversation counts as showing. A case that expects `noop` therefore has to
  // move `pathname` as well.
  const place = { wide: false, pathname: '/settings', tab: 'home', selectedSession: '', openThread: null };
  return (
    payload &&
    pushOpenDecision({
      payload,
      homeMode: 'wobba',
      wobbaMachineId: 'm',
      sessionsById,
      ...loaded,
      ...place,
      ...change,
    })
  );
}

const NOOP = { kind: 'noop' };
const wait = (reason: string) => ({ kind: 'wait', reason });
const page = (href: string) => ({ kind: 'session', href });

// The columns are the name, the notification data, the changes to the default input and the
// expected decision.
test.each<[string, object, Partial<PushOpenInput>, object]>([
  ['unknown home mode', { sessionId: 'chat' }, { homeMode: 'pending' }, wait('home-mode')],
  [
    'no personas',
    { sessionId: ' chat ', machineId: 'a b' },
    { homeMode: 'legacy' },
    page('/session/chat?machineId=a%20b'),
  ],
  ['showing already', { sessionId: 'é' }, { homeMode: 'legacy', pathname: '/session/%C3%A9/?x=1' }, NOOP],
  [
    'another machine',
    { sessionId: 'root-main', machineId: 'other' },
    {},
    page('/session/root-main?machineId=other'),
  ],
  ['default persona, showing', { sessionId: 'root-main' }, { pathname: '/' }, NOOP],
  [
    'its main conversation, showing by its id',
    { wobbaId: 'root' },
    { pathname: '/', selectedSession: 'root-main' },
    NOOP,
  ],
  [
    'default persona, another tab',
    { wobbaId: 'root' },
    { pathname: '/', tab: 'ideas' },
    { href: '/', selectHomeTab: true },
  ],
  [
    'earlier main thread',
    { sessionId: 'xena-old' },
    { wobbasLoaded: false },
    { kind: 'wobba-home', href: '/wobba/xena' },
  ],
  [
    'home behind an open thread',
    { wobbaId: 'root' },
    { wide: true, pathname: '/', openThread: { wobbaId: 'root', threadId: 'root-task' } },
    { kind: 'wobba-home', selectHomeTab: false },
  ],
  ['list not fetched', { sessionId: 'xena-task' }, { wobbasLoaded: false }, wait('wobbas')],
  ['threads not fetched', { sessionId: 'chat' }, { threadsLoaded: false }, wait('threads')],
  [
    'alias',
    { sessionId: 'xena-alias' },
    { threadsLoaded: false },
    { href: '/wobba/xena/thread/xena-task', inPlace: false },
  ],
  ['thread, showing', { threadId: 'xena-task' }, { pathname: '/', selectedSession: 'xena-task' }, NOOP],
  [
    'unlisted thread',
    { threadId: 'new', wobbaId: 'xena' },
    { wide: true },
    { threadId: 'new', homeHref: '/wobba/xena' },
  ],
  ['unlisted persona', { threadId: 'new', wobbaId: 'new' }, { threadsLoaded: false }, wait('threads')],
  [
    'chat of nobody',
    { sessionId: 'chat' },
    { wide: true },
    { wobbaId: 'root', threadId: 'chat', homeHref: '/', inPlace: true },
  ],
  ['chat, but no persona to host it', { sessionId: 'chat' }, { wobbas: [] }, page('/session/chat')],
  ['no top-level chat', { sessionId: 'fork' }, {}, page('/session/fork')],
  ['unlisted child of a persona', { sessionId: 'child' }, {}, page('/session/child')],
])('%s', (_name, data, change, decision) => {
  // `toMatchObject` compares just the fields that a case lists, so `{ href: '/', selectHomeTab:
  // true }` leaves the other fields of the decision unchecked.
  expect(decide(data, change)).toMatchObject(decision);
});

// The last row has a usable session id and is refused for its type alone.
test.each([
  null,
  'chat',
  { sessionId: ' ' },
  { sessionId: 7 },
  { sessionId: 'chat', type: 'live-incoming-call' },
])('nothing opens for %j', (data) => expect(parsePushOpenPayload(data)).toBeNull());
