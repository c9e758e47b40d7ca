/** Copies profiles to a machine, one after the other. */
import type { LlmProfileInput } from '@/sync/models/llmProfile';
import { randomUUID } from '@/utils/randomUUID';

/** By the id of each profile, the one under which it is saved. */
export type ImportIds = ReadonlyMap<string, string>;

type ImportOutcome = {
  imported: number;
  /** The first failure, if any. */
  failure: unknown;
};

/**
 * A profile gets another id if the machine has its own already. Another try keeps the ids of the earlier one, which the
 * machine may have saved although its answer was lost.
 */
export function chooseImportIds(
  profiles: readonly LlmProfileInput[],
  takenIds: ReadonlySet<string>,
  earlier: ImportIds,
): ImportIds {
  const chosen = profiles.map(({ id }) => [id, takenIds.has(id) ? randomUUID() : id] as const);
  return new Map([...chosen, ...earlier]);
}

/** A failure doesn't prevent the remaining profiles from being saved. */
export async function importProfiles(
  profiles: readonly LlmProfileInput[],
  {
    ids,
    copyWord,
    save,
  }: {
    ids: ImportIds;
    copyWord: string;
    /** Rejects if the machine refuses. */
    save: (profile: LlmProfileInput) => Promise<unknown>;
  },
): Promise<ImportOutcome> {
  const outcome: ImportOutcome = { imported: 0, failure: null };
  for (const profile of profiles) {
    const id = ids.get(profile.id) ?? profile.id;
    const copy = { ...profile, id, name: `${profile.name} (${copyWord})` };
    try {
      await save(id === profile.id ? profile : copy);
      outcome.imported++;
    } catch (error) {
      outcome.failure ??= error;
    }
  }
  return outcome;
}
