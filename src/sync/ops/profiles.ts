/** The profiles that a machine keeps of its models, its catalogue of them, and what they have used. */
import { z } from 'zod';
import { PresentationFailure } from '@/text/presentationFailure';
import { listOf, optionalNumber, optionalText } from '@/utils/lenient';
import { forgetLastSelectedModelId } from '../models/lastSelectedModel';
import { type LlmProfileInput, LlmProfileInputSchema } from '../models/llmProfile';
import { type LocalUsageRecord, LocalUsageSchema, type UsagePeriod } from '../models/localUsage';
import { profileInputFromDisplay } from '../models/profileInputFromDisplay';
import { trimTrailingSlashes } from '../server/endpointPolicy';
import { askMachine, type MachineAnswer, unwrapOrThrow, withPayload } from './envelope';
import { changeModels, machineListProfiles } from './modelLists';
import { secureProfileInputs } from './profileCredentials';

export type ModelDiscovery = {
  baseUrl: string;
  apiKey: string;
  apiFormat: string;
  modelsUrl?: string;
  catalogDialect?: string;
};

const count = z.number().catch(0);
const text = z.string().catch('');

const ExportSchema = z.object({ profiles: listOf(LlmProfileInputSchema) });
const BatchSchema = z.object({ addedIds: listOf(z.string()), skippedIds: listOf(z.string()) });
const PresetSchema = z.object({
  /** How many profiles came of it. */
  count,
  promotedDefault: z.boolean().catch(false),
  defaultProfileId: optionalText,
});
const DiscoveredModelSchema = z.looseObject({
  id: z.string().min(1),
  name: text,
  /** Ids of the gateway's groups that sell it. */
  groups: listOf(z.string()),
});
/** Gateways sell models by groups, which differ in their price and in what lies behind them. */
const DiscoveredGroupSchema = z.looseObject({
  id: z.string().min(1),
  /** The gateway itself chooses among several groups. */
  auto: z.boolean().catch(false),
  description: text,
  modelCount: count,
  /** The factor by which the group multiplies the model's price. */
  ratio: optionalNumber,
});
const DiscoverySchema = z.object({
  models: listOf(DiscoveredModelSchema),
  groups: listOf(DiscoveredGroupSchema),
});

export type DiscoveredModel = z.infer<typeof DiscoveredModelSchema>;
export type DiscoveredGroup = z.infer<typeof DiscoveredGroupSchema>;

const FNV_OFFSET_BASIS = 2_166_136_261;
const FNV_PRIME = 16_777_619;

/** Keys in the profile go to the machine's vault first. */
export const machineSaveProfile = (machineId: string, profile: LlmProfileInput): Promise<MachineAnswer> =>
  changeModels(machineId, 'save-profile', async () => {
    const [secured] = await secureProfileInputs(machineId, [profile]);
    return { profile: secured };
  });

/**
 * Changes a profile as the machine has it by now: a save replaces the whole record, and what this device lists may be older
 * than a change from elsewhere.
 */
export async function machineChangeProfile(
  machineId: string,
  { id, name }: Pick<LlmProfileInput, 'id' | 'name'>,
  change: (current: LlmProfileInput) => LlmProfileInput,
): Promise<MachineAnswer> {
  const { profiles } = await machineListProfiles(machineId, { force: true });
  const listed = profiles.find((profile) => profile.id === id);
  if (!listed) throw new PresentationFailure('profiles.setDefaultFailed.unknownProfile', { name });
  return machineSaveProfile(machineId, change(profileInputFromDisplay(listed)));
}

/** Profiles that the machine has already are skipped. */
export const machineSaveProfilesBatch = (machineId: string, profiles: readonly LlmProfileInput[]) =>
  withPayload(
    changeModels(machineId, 'save-profiles-batch', async () => ({
      profiles: await secureProfileInputs(machineId, profiles),
    })),
    BatchSchema,
  );

export const machineDeleteProfile = (machineId: string, profileId: string) =>
  changeModels(machineId, 'delete-profile', { profileId });

export async function machineExportProfiles(machineId: string) {
  const answer = unwrapOrThrow(await askMachine(machineId, 'export-profiles'), 'export-profiles failed');
  return ExportSchema.parse(answer);
}

/** The machine asks the provider which models the key opens. */
export const machineDiscoverModels = (machineId: string, discovery: ModelDiscovery) =>
  withPayload(askMachine(machineId, 'discover-models', discovery), DiscoverySchema);

/** One key gives a profile for each model that the plugin presets; some plugins leave a choice of regions. */
export const machineApplyProfilePreset = (
  machineId: string,
  pluginId: string,
  apiKey: string,
  region?: string,
) => withPayload(changeModels(machineId, 'apply-profile-preset', { pluginId, apiKey, region }), PresetSchema);

export const machineSetDefaultProfile = (machineId: string, profileId: string) =>
  changeDefault(machineId, 'set-default-profile', profileId);

export const machineResetDefaultProfile = (machineId: string) =>
  changeDefault(machineId, 'reset-default-profile');

/** A model that was chosen earlier in a conversation would otherwise outrank the new default on this device. */
async function changeDefault(machineId: string, method: string, profileId?: string) {
  const answer = await changeModels(machineId, method, { profileId });
  if (answer.success) forgetLastSelectedModelId(machineId);
  return answer;
}

/** The model for small tasks beside the conversation; null leaves the choice to the machine. */
export const machineSetLightModel = (machineId: string, profileId: string | null, lane = 'chat') =>
  changeModels(machineId, 'set-light-model', { profileId, lane });

/** `models` is the machine's own catalogue, which is edited and sent back as it stands. */
export const machineGetModelConfig = (machineId: string) => askMachine(machineId, 'get-model-config');

export const machineSetModelConfig = (machineId: string, models: readonly unknown[]) =>
  changeModels(machineId, 'set-model-config', { models });

export const machineResetModelConfig = (machineId: string) => changeModels(machineId, 'reset-model-config');

export const machineSetDispatchTier = (machineId: string, tier: string, profileId: string | null) =>
  changeModels(machineId, 'set-dispatch-tier', { tier, profileId });

/** The tokens that agents on this machine used, as the machine counted them. */
export async function machineGetLocalUsage(
  machineId: string,
  period: UsagePeriod,
): Promise<LocalUsageRecord> {
  const answer = await askMachine(machineId, 'get-local-usage', { period });
  return LocalUsageSchema.parse(unwrapOrThrow(answer, 'get-local-usage failed'));
}

/**
 * The id of a profile made from a model that was found at an endpoint: the same model gets the same id again,
 * so that saving it twice makes no second profile.
 */
export function discoveredProfileId(apiFormat: string, baseUrl: string, modelName: string): string {
  const endpoint = lowerAscii(trimTrailingSlashes(baseUrl.trim()));
  const slug = lowerAscii(modelName)
    .replace(/[^a-z0-9._-]+/g, '-')
    .replace(/^-+|-+$/g, '');
  return `discovered-${fnv1a(`${apiFormat}\0${endpoint}`)}-${slug || 'model'}`;
}

function fnv1a(text: string): string {
  let hash = FNV_OFFSET_BASIS;
  for (const byte of new TextEncoder().encode(text)) hash = Math.imul(hash ^ byte, FNV_PRIME);
  return (hash >>> 0).toString(16).padStart(8, '0');
}

/** Unlike `toLowerCase` it leaves letters of other alphabets alone, so that every device gets the same id. */
function lowerAscii(text: string): string {
  return text.replace(/[A-Z]/g, (letter) => letter.toLowerCase());
}
