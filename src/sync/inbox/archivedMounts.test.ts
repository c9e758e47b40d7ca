/*
 * Checks which mounts markArchivedMounts marks, with a machine that answers for single
 * conversations and for the list of wobbas. Four mounts cover a listed conversation, an archived
 * one, one that is continued elsewhere, and one that can't be read.
 */
import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { markArchivedMounts } from './archivedMounts';

test('a mount counts as archived if no list shows its conversation', async () => {
  const places = {
    showInHistory: true,
    showInWorkItems: true,
    showInBackgroundRuns: false,
    ephemeral: false,
  };
  const session = (id: string, archived: boolean) => ({
    id,
    projection: { visibility: { ...places, archived } },
  });
  // "continued" is archived like "archived", but it stands in the continuationChain of a wobba, so
  // it must not be marked.
  const sessions = [session('listed', false), session('archived', true), session('continued', true)];
  const wobbas = [{ id: 'w', mainThreadId: 'main', continuationChain: ['continued', 'main'] }];
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (_machineId, method, params) => {
    if (method === 'wobba-list') return { success: true, wobbas };
    const { id } = params as { id: string };
    // A failed request leaves open whether the conversation is archived. The mount must then stay
    // unmarked, and the other mounts must still be judged.
    if (id === 'unreachable') throw new Error('busy');
    const found = sessions.find((other) => other.id === id);
    return found ? { success: true, session: found } : { success: false, error: 'session not found' };
  });

  const ids = ['listed', 'archived', 'continued', 'unreachable'];
  const mounts = await markArchivedMounts(
    'm',
    ids.map((sessionId) => ({ source: `to ${sessionId}`, sessionId })),
  );
  expect(mounts.flatMap(({ sessionId, isArchived }) => (isArchived ? sessionId : []))).toEqual(['archived']);
});
