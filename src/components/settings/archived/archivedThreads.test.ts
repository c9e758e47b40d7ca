import { expect, test, vi } from 'vitest';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import { type ArchivedThread, filterArchivedThreads, groupArchivedThreads } from './archivedGroups';
import { deleteInTurn } from './useArchivedThreads';

vi.mock('@/sync/ops/sessionLifecycle', () => ({}));
vi.mock('@/sync/ops/sessionLists', () => ({}));

const thread = (id: string, path: string, lastUserMessageAt?: number) =>
  ({
    id,
    metadata: { path, name: `Name of ${id}` },
    createdAt: 5,
    updatedAt: 7,
    lastUserMessageAt,
  }) as ArchivedThread;

const THREADS = [
  thread('root', '/', 99),
  thread('home', '/home/me'),
  thread('old', '/srv/app/', 1),
  thread('beta', '/home/me/beta', 20),
  thread('alpha', '/home/me/alpha/', 20),
  thread('chat', '/home/me/.norvo/chat', 3),
  thread('new', '/srv/app', 9),
];

test('conversations are grouped by project: the newest first, those without one last, and equal ones by name', () => {
  const groups = groupArchivedThreads(THREADS, '/home/me');
  expect(groups.map(({ key, label, threads }) => [key, label, threads.map(({ id }) => id)])).toEqual([
    ['~/alpha', 'alpha', ['alpha']],
    ['~/beta', 'beta', ['beta']],
    ['/srv/app', 'app', ['new', 'old']],
    [CHAT_WORKDIR, 'Chats', ['home', 'chat']],
    ['', 'No project', ['root']],
  ]);
});

test.each([
  ['  SRV/app ', ['old', 'new']],
  ['name of c', ['chat']],
  ['nothing', []],
])('a search for "%s" finds names and paths', (search, ids) => {
  expect(filterArchivedThreads(THREADS, search).map(({ id }) => id)).toEqual(ids);
});

test('what could not be deleted but has left the archive counts as deleted', async () => {
  const remove = async ({ id }: ArchivedThread) => {
    if (id === 'old') throw new Error('offline');
    return { success: id !== 'new' && id !== 'chat' };
  };
  const threads = THREADS.filter(({ id }) => ['old', 'new', 'chat', 'beta'].includes(id));
  const outcome = await deleteInTurn(threads, remove, async () => [{ id: 'chat' }, { id: 'other' }]);
  expect(outcome).toEqual({ deleted: new Set(['beta', 'old', 'new']), failures: 1 });
  const untold = await deleteInTurn(threads, remove, () => Promise.reject(new Error('offline')));
  expect(untold).toEqual({ deleted: new Set(['beta']), failures: 3 });
});
