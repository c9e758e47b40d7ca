import type { Outcome } from '@/sync/ops/sessionLifecycle';
import type { ArchivedThread } from './archivedGroups';

export type Removal = {
  readArchive: () => Promise<readonly Pick<ArchivedThread, 'id'>[]>;
  remove: (thread: ArchivedThread) => Promise<Outcome>;
  /** It has left the archive. */
  onGone: (id: string) => void;
};

/** For so long, nobody will have restored one of them. */
const READING_HOLDS_MS = 2_000;

/**
 * Deletes, one after another, what the archive still holds: a conversation that was restored elsewhere is in use again, and
 * would be lost. Gives the failures of those that are still there.
 */
export async function deleteArchived(
  threads: readonly ArchivedThread[],
  { readArchive, remove, onGone }: Removal,
): Promise<Outcome[]> {
  const read = async () => ({ ids: new Set((await readArchive()).map(({ id }) => id)), at: Date.now() });
  let archive = await read();
  const failures = new Map<string, Outcome>();
  for (const thread of threads) {
    const { id } = thread;
    if (Date.now() - archive.at > READING_HOLDS_MS) archive = await read();
    const outcome = archive.ids.has(id) ? await remove(thread) : { success: true };
    if (outcome.success) onGone(id);
    else failures.set(id, outcome);
  }
  if (failures.size === 0) return [];
  // The answer may have been lost, or somebody else was faster. When nobody can tell, all of them may still be there.
  const left = await read().catch(() => null);
  for (const id of failures.keys()) {
    if (!left || left.ids.has(id)) continue;
    failures.delete(id);
    onGone(id);
  }
  return [...failures.values()];
}
