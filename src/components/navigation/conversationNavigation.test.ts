/*
 * Checks which route a conversation gets and which thread opens with it. Each table row changes a
 * shared context, and the test then asks four times: in a wide window away from the target, in one
 * already there, on a phone elsewhere, and on a phone's home.
 */
import { expect, test } from 'vitest';
import { ROOT, storeSessions, THREADS, XENA } from '@/sync/personas/personas.fixture';
import { type ConversationNavContext, conversationNavigation } from './conversationNavigation';

/** `up-n` is n steps below Xena's main conversation. */
const descendants = Array.from({ length: 16 }, (_, index) => ({
  id: `up-${index + 1}`,
  parentSessionId: index === 0 ? 'xena-main' : `up-${index}`,
}));

/**
 * No row leads to `/settings`, so a wide window must push. `hen` and `egg` are each other's
 * parent, so the walk up their ancestors must end by itself.
 */
const CONTEXT: ConversationNavContext = {
  wide: true,
  pathname: '/settings',
  wobbaMode: true,
  wobbas: [ROOT, XENA],
  rootWobbaId: null,
  threadsByWobba: THREADS,
  otherMachine: false,
  sessionsById: storeSessions(
    ...descendants,
    { id: 'hen', parentSessionId: 'egg' },
    { id: 'egg', parentSessionId: 'hen' },
    { id: 'call', metadata: { path: '/', host: 'desk', liveCallOf: 'xena-old' } },
  ),
};

type Change = Partial<ConversationNavContext>;

// An empty `phoneSession` selects the root persona's main conversation. `up-15` still leads to
// Xena, but `up-16` is one step too deep for the lookup and falls back to the root persona.
test.each<[id: string, Change, phoneSession: string, wideHref: string, openThread?: string]>([
  ['xena-alias', {}, 'xena-task', '/wobba/xena', 'xena/xena-task'],
  ['root-task', {}, 'root-task', '/', 'root/root-task'],
  ['root-main', {}, '', '/'],
  ['xena-old', {}, 'xena-main', '/wobba/xena'],
  ['xena-main', { rootWobbaId: 'xena' }, '', '/'],
  ['chat', { wobbaId: ' xena ' }, 'xena-main', '/wobba/xena'],
  ['chat', { wobbaId: 'new', threadId: 'task' }, 'task', '/wobba/new', 'new/task'],
  ['chat', {}, 'chat', '/', 'root/chat'],
  ['chat', { rootWobbaId: 'gone' }, 'chat', '/wobba/root', 'root/chat'],
  ['call', {}, 'call', '/wobba/xena', 'xena/call'],
  ['up-15', {}, 'up-15', '/wobba/xena', 'xena/up-15'],
  ['up-16', {}, 'up-16', '/', 'root/up-16'],
  ['hen', {}, 'hen', '/', 'root/hen'],
  ['chat', { wobbas: [] }, 'chat', '/session/chat'],
  ['root-main', { wobbaMode: false }, 'root-main', '/session/root-main'],
  ['chat', { otherMachine: true, machineId: ' a b ' }, 'chat', '/session/chat?machineId=a%20b'],
  // The other machine has a persona of the same id.
  ['far', { otherMachine: true, machineId: 'b', wobbaId: 'xena' }, 'far', '/session/far?machineId=b'],
  [
    'far',
    { otherMachine: true, machineId: 'b', wobbaId: 'xena', threadId: 'far' },
    'far',
    '/session/far?machineId=b',
  ],
])('%s with %j', (id, change, session, href, open) => {
  // `place` is spread last, so it wins over the row's change and the shared context.
  const go = (place: Change) => conversationNavigation(id, { ...CONTEXT, ...change, ...place });
  const [wobbaId, threadId] = open?.split('/') ?? [];
  // Undefined for a row without a thread, which `toEqual` treats like an absent field.
  const openThread = open && { wobbaId, threadId };
  expect(go({})).toEqual({ action: 'push', href, openThread });
  expect(go({ pathname: href })).toEqual({ action: 'none', openThread });

  // Without a machine, the parameter is still set, to replace the last one.
  const params = { session, machineId: change.machineId?.trim() };
  expect(go({ wide: false })).toEqual({ action: 'dismissTo', href: { pathname: '/', params } });
  // Only `toStrictEqual` notices when `machineId` is absent instead of undefined. The query in the
  // path must not hide that this is the home.
  expect(go({ wide: false, pathname: '/?session=x' })).toStrictEqual({ action: 'setParams', params });
});
