/*
 * Checks that an archived notice remembers each thread's machine from the moment it was prepared,
 * by pressing the toast's action after the store has dropped the session.
 */
import { expect, test, vi } from 'vitest';
import { showActionToast } from '@/components/ui/toast/toast';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { prepareArchivedNotice } from './archivedNotice';

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use a variable that
 * `vi.hoisted` has created by then.
 */
const { sessionUnarchive } = vi.hoisted(() => ({
  sessionUnarchive: vi.fn(async (_id: string, _machineId: string) => ({ success: true })),
}));
vi.mock('@/sync/ops/sessionLifecycle', () => ({ sessionUnarchive }));
vi.mock('@/components/ui/toast/toast', () => ({ showActionToast: vi.fn() }));

test('threads go back to their own machines, though the store has forgotten these by then', async () => {
  storage.getState().applySessions([sessionRow()]);
  const onRestored = vi.fn();
  const show = prepareArchivedNotice(['a', 'unknown'], 'other', onRestored);
  storage.getState().deleteSession('a', { isArchived: true });
  show();
  vi.mocked(showActionToast).mock.lastCall?.[0].onAction?.();
  // The action returns before the threads are restored.
  await vi.waitFor(() => expect(onRestored).toHaveBeenCalledOnce());
  expect(sessionUnarchive.mock.calls).toEqual([
    ['a', 'm'],
    ['unknown', 'other'],
  ]);
});
