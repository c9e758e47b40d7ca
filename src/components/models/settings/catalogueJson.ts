/** The JSON catalogue of a machine's managed models. Only the machine interprets its entries. */
import { type MachineAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import { machineGetModelConfig, machineResetModelConfig, machineSetModelConfig } from '@/sync/ops/profiles';
import { t } from '@/text';

/** Throws an error with a text for the user. Errors of the parser quote the input, so they are shown and not logged. */
export function parseCatalogue(text: string): unknown[] {
  const parsed: unknown = JSON.parse(text);
  if (!Array.isArray(parsed)) throw new Error(t('i18nSettings.theModelCatalogMustBeAJSONArray'));
  return parsed;
}

export const readCatalogue = (machineId: string) =>
  read(machineId, t('i18nSettings.couldNotLoadModelCatalog'));

/** Null restores the machine's own catalogue. Resolves with the catalogue that the machine has stored. */
export async function replaceCatalogue(machineId: string, models: unknown[] | null): Promise<string> {
  const answer = await (models
    ? machineSetModelConfig(machineId, models)
    : machineResetModelConfig(machineId));
  unwrapOrThrow(answer, t('i18nSettings.couldNotSaveModelCatalog'));
  return read(machineId, t('i18nSettings.couldNotReadBackTheSavedCatalog'));
}

async function read(machineId: string, failure: string): Promise<string> {
  const { models = [] }: MachineAnswer = unwrapOrThrow(await machineGetModelConfig(machineId), failure);
  return JSON.stringify(models, null, 2);
}
