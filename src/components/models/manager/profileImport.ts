/** Copies profiles to a machine, one after the other. */
import type { LlmProfileInput } from '@/sync/models/llmProfile';
import { randomUUID } from '@/utils/randomUUID';

type ImportOutcome = {
  imported: number;
  /** The first of the failures, if any. */
  failure: unknown;
};

/** One that fails doesn't keep the others from being saved. */
export async function importProfiles(
  profiles: readonly LlmProfileInput[],
  {
    takenIds,
    copyWord,
    save,
  }: {
    /** Of the machine's own profiles, none of which may be replaced. */
    takenIds: ReadonlySet<string>;
    copyWord: string;
    /** Rejects when the machine refuses. */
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
