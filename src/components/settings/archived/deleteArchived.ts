import type { Outcome } from '@/sync/ops/sessionLifecycle';
import { elapsedSince } from '@/utils/clock';
import type { ArchivedThread } from './archivedGroups';

export type Removal = {
  readArchive: () => Promise<readonly Pick<ArchivedThread, 'id'>[]>;
  remove: (thread: ArchivedThread) => Promise<Outcome>;
  /** Called once the conversation has left the archive. */
  onGone: (id: string) => void;
};

/** For this long, the list of archived conversations counts as current. */
const READING_HOLDS_MS = 2_000;

/**
 * Deletes conversations one after another, but only those that are still archived: one that was restored
 * elsewhere is in use again. Returns the failures, without those that have left the archive all the same: an answer
 * can get lost after the machine has done its work.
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
    if (elapsedSince(archive.at) > READING_HOLDS_MS) archive = await read();
    const outcome = archive.ids.has(id) ? await remove(thread) : { success: true };
    if (outcome.success) onGone(id);
    else failures.set(id, outcome);
  }
  if (failures.size > 0) archive = await read().catch(() => archive);
  for (const id of failures.keys()) {
    if (archive.ids.has(id)) continue;
    failures.delete(id);
    onGone(id);
  }
  return [...failures.values()];
}
