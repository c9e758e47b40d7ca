/*
 * Checks that the selection keeps a plain chat on the given machine and leaves out those tied to
 * another machine, a persona, a persona's thread or an owning session.
 */
import { expect, test } from 'vitest';
import { selectOrphanConversations } from './orphanConversations';
import { ROOT, storeSessions, THREADS, XENA } from './personas.fixture';

test('only chats that belong to no persona are listed', () => {
  const here = { machineId: 'm', host: 'm', path: '/srv/app' };
  const sessions = storeSessions(
    { id: 'chat', metadata: { ...here, name: 'Beans' }, thinking: true },
    { id: 'elsewhere', metadata: { ...here, machineId: 'other' } },
    { id: 'of-pip', metadata: { ...here, wobbaId: 'xena' } },
    ...['root-main', 'xena-old', 'xena-task', 'xena-alias'].map((id) => ({ id, metadata: here })),
    { id: 'child', metadata: here, ownerSessionId: 'xena-task' },
  );
  expect(selectOrphanConversations('m', sessions, [ROOT, XENA], THREADS)).toMatchObject([
    { threadId: 'chat', title: 'Beans', status: 'running', workdir: '/srv/app' },
  ]);
  // Without personas the result is empty, and even 'chat' is not listed as an orphan.
  expect(selectOrphanConversations('m', sessions, [], THREADS)).toEqual([]);
});
