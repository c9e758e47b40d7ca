import { expect, test } from 'vitest';
import { orphanThreads } from './orphanConversations';
import { ROOT, storeSessions, THREADS, XENA } from './personas.fixture';

test('chats that no persona has are listed, and nothing that stands elsewhere', () => {
  const here = { machineId: 'm', host: 'm', path: '/srv/app' };
  const sessions = storeSessions(
    { id: 'chat', metadata: { ...here, name: 'Beans' }, thinking: true },
    { id: 'elsewhere', metadata: { ...here, machineId: 'other' } },
    { id: 'of-pip', metadata: { ...here, wobbaId: 'xena' } },
    ...['root-main', 'xena-old', 'xena-task', 'xena-alias'].map((id) => ({ id, metadata: here })),
    { id: 'child', metadata: here, ownerSessionId: 'xena-task' },
  );
  expect(orphanThreads('m', sessions, [ROOT, XENA], THREADS)).toMatchObject([
    { threadId: 'chat', title: 'Beans', status: 'running', workdir: '/srv/app' },
  ]);
  expect(orphanThreads('m', sessions, [], THREADS)).toEqual([]);
});
