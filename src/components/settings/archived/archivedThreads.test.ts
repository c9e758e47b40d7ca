import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import { type ArchivedThread, filterArchivedThreads, groupArchivedThreads } from './archivedGroups';
import { deleteArchived } from './deleteArchived';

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

describe('deleting archived conversations', () => {
  const threads = THREADS.filter(({ id }) => ['old', 'new', 'chat', 'beta'].includes(id));
  /** The ids in the machine's archive. */
  let archive: string[];
  const removed: string[] = [];
  const gone: string[] = [];
  const removal = {
    readArchive: async () => archive.map((id) => ({ id })),
    remove: async ({ id }: ArchivedThread) => {
      removed.push(id);
      archive = archive.filter((other) => other !== id);
      return { success: true };
    },
    onGone: (id: string) => void gone.push(id),
  };

  beforeEach(() => {
    vi.useFakeTimers();
    archive = ['old', 'new', 'chat', 'beta'];
    for (const ids of [removed, gone]) ids.length = 0;
  });
  afterEach(() => vi.useRealTimers());

  test('keeps those that were restored elsewhere, even while the others are deleted', async () => {
    archive = ['old', 'new', 'beta'];
    const remove = async (thread: ArchivedThread) => {
      // Another device restores one while this deletion is running.
      archive = archive.filter((id) => id !== 'new');
      vi.advanceTimersByTime(5_000);
      return removal.remove(thread);
    };
    expect(await deleteArchived(threads, { ...removal, remove })).toEqual([]);
    expect(removed).toEqual(['old', 'beta']);
    expect(gone).toEqual(['old', 'beta', 'chat', 'new']);
  });

  test('deletes nothing while the archive can not be read', async () => {
    const readArchive = () => Promise.reject(new Error('offline'));
    await expect(deleteArchived(threads, { ...removal, readArchive })).rejects.toThrow('offline');
    expect(removed).toEqual([]);
  });

  test('goes on after a failure', async () => {
    const remove = async ({ id }: ArchivedThread) => ({ success: id !== 'old', message: `no ${id}` });
    expect(await deleteArchived(threads, { ...removal, remove })).toEqual([
      { success: false, message: 'no old' },
    ]);
    expect(gone).not.toContain('old');
    expect(gone).toHaveLength(3);
  });

  test('reports no failure for a conversation that has left the archive, though the answer was lost', async () => {
    const remove = async (thread: ArchivedThread) => {
      if (thread.id !== 'new') await removal.remove(thread);
      return { success: false, message: `no answer for ${thread.id}` };
    };
    expect(await deleteArchived(threads, { ...removal, remove })).toEqual([
      { success: false, message: 'no answer for new' },
    ]);
    expect(gone).toEqual(['old', 'beta', 'chat']);
  });
});
