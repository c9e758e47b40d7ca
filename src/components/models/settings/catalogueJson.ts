/** The models that a machine offers by way of the service, as JSON. Its entries are the machine's own affair. */
import { type MachineAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import { machineGetModelConfig, machineResetModelConfig, machineSetModelConfig } from '@/sync/ops/profiles';
import { t } from '@/text';

/** Fails with a text for the user. Failures of the parser quote what was typed, so they are shown and not logged. */
export function parseCatalogue(text: string): unknown[] {
  const parsed: unknown = JSON.parse(text);
  if (!Array.isArray(parsed)) throw new Error(t('i18nSettings.theModelCatalogMustBeAJSONArray'));
  return parsed;
}

export const readCatalogue = (machineId: string) =>
  read(machineId, t('i18nSettings.couldNotLoadModelCatalog'));

/** Null goes back to the machine's own. Gives the catalogue as the machine holds it afterwards. */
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
