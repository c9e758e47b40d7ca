/** Copies profiles to a machine, one after the other. */
import type { LlmProfileInput } from '@/sync/models/llmProfile';
import { randomUUID } from '@/utils/randomUUID';

type ImportOutcome = {
  imported: number;
  /** The first failure, if any. */
  failure: unknown;
};

/** A failure doesn't prevent the remaining profiles from being saved. */
export async function importProfiles(
  profiles: readonly LlmProfileInput[],
  {
    takenIds,
    copyWord,
    save,
  }: {
    /** The ids of the machine's own profiles, none of which may be replaced. */
    takenIds: ReadonlySet<string>;
    copyWord: string;
    /** Rejects if the machine refuses. */
    save: (profile: LlmProfileInput) => Promise<unknown>;
  },
): Promise<ImportOutcome> {
  const outcome: ImportOutcome = { imported: 0, failure: null };
  for (const profile of profiles) {
    const isTaken = takenIds.has(profile.id);
    const copy = { ...profile, id: randomUUID(), name: `${profile.name} (${copyWord})` };
    try {
      await save(isTaken ? copy : profile);
      outcome.imported++;
    } catch (error) {
      outcome.failure ??= error;
    }
  }
  return outcome;
}
