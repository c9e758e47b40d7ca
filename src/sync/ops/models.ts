/** What the model pickers show of a machine. */
import { z } from 'zod';
import { TokenStorage } from '@/auth/tokenStorage';
import { canUseCloudServerAccess } from '@/config/runtimeCapabilities';
import { managedModelsVisible } from '@/config/storefrontPolicy';
import { lenient, listOf, optionalFlag, optionalText, textOrNull } from '@/utils/lenient';
import { frontendLog } from '@/utils/tauri';
import { isRetiredAutoGearId, storedDefaultModel } from '../models/defaultModel';
import { resolveEffectiveDefaultModelId } from '../models/lastSelectedModel';
import { type LlmProfile, LlmProfileSchema } from '../models/llmProfile';
import { LightModelSchema, MediaBackendSchema } from '../models/modelBackends';
import {
  filterModelsForBuildVariant,
  filterProxyModelsForAuth,
  preferredNorvoDefaultModelId,
} from '../models/modelFilters';
import { setDeclaredLlmProviderPresets } from '../models/providerPresets';
import { askMachine, requireField, throwIfRefused } from './envelope';

const LOGGED_PROFILES = 12;
const LOGGED_MODELS = 16;

const CompressChoiceSchema = z.object({
  /** The model that the machine uses when none is selected. */
  auto: optionalText,
  selected: textOrNull,
  candidates: listOf(z.string()),
});

const ProfileListSchema = z.looseObject({
  profiles: listOf(LlmProfileSchema),
  defaultProfileId: optionalText,
  defaultProfileStatus: lenient(
    z.looseObject({
      id: optionalText,
      valid: optionalFlag,
      reason: z.string().nullish().catch(null),
      name: z.string().nullish().catch(null),
    }),
  ),
  byokProviders: z.unknown().optional(),
  /** False when the user has chosen the default. */
  defaultIsAutomatic: optionalFlag,
  lightModel: lenient(LightModelSchema),
  imageBackend: lenient(MediaBackendSchema),
  visionBackend: lenient(MediaBackendSchema),
  videoBackend: lenient(MediaBackendSchema),
  /** By vendor: the model that compacts long conversations on that subscription. */
  subscriptionCompress: lenient(z.record(z.string(), CompressChoiceSchema)),
});

export type ProfileList = z.infer<typeof ProfileListSchema>;
export type CompressChoice = z.infer<typeof CompressChoiceSchema>;

export type ModelOption = LlmProfile & {
  sourceType: 'managed' | 'byok';
  supportedReasoningEfforts: string[];
};

export type ModelList = {
  models: ModelOption[];
  /**
   * The model of new conversations: what this device chose last, or else the machine's default. Empty without models.
   */
  defaultModelId: string;
  /** The machine's own default, whatever was chosen here. */
  systemDefaultModelId?: string;
};

/** Older machines still list the automatic choice, which is no longer offered. Some editions offer a single model. */
export function visibleUserProfiles(profiles: readonly LlmProfile[]): LlmProfile[] {
  return filterModelsForBuildVariant(profiles.filter(({ id }) => !isRetiredAutoGearId(id)));
}

export async function fetchProfiles(machineId: string, uiLocale: string): Promise<ProfileList> {
  const failure = 'list-profiles failed';
  const answer = throwIfRefused(await askMachine(machineId, 'list-profiles', { uiLocale }), failure);
  const list = ProfileListSchema.parse(requireField(answer, 'profiles', failure));
  setDeclaredLlmProviderPresets(list.byokProviders);
  return { ...list, profiles: visibleUserProfiles(list.profiles) };
}

export function modelsOf(machineId: string, list: ProfileList): ModelList {
  const { profiles } = list;
  // A machine that lists managed models may offer them, whether or not this device is signed in.
  const models = filterProxyModelsForAuth(profiles, managedModelsVisible()).map(asModelOption);

  const candidateId = storedDefaultModel(list)?.id || models[0]?.id || '';
  const systemDefaultModelId =
    list.defaultProfileStatus?.valid === true
      ? candidateId
      : preferredNorvoDefaultModelId(models, candidateId);
  const defaultModelId = resolveEffectiveDefaultModelId(machineId, models, systemDefaultModelId);

  const report = {
    machineId,
    includeProxyModels: canUseCloudServerAccess(TokenStorage.peekCredentials()?.accessToken),
    profileCount: profiles.length,
    profileIds: profiles.slice(0, LOGGED_PROFILES).map(({ id }) => id),
    daemonModelCount: profiles.length,
    variantFilteredModelCount: models.length,
    returnedModelCount: models.length,
    returnedModelIds: models.slice(0, LOGGED_MODELS).map(({ id, chat }) => ({ id, model: chat.model })),
    systemDefaultModelId,
    defaultModelId,
  };
  frontendLog(`[machineListModels] ${JSON.stringify(report)}`);
  return { models, defaultModelId, systemDefaultModelId };
}

function asModelOption(profile: LlmProfile): ModelOption {
  const inferred = profile.thinking ? ['default', 'high', 'max'] : ['default'];
  return {
    ...profile,
    sourceType: profile.isProxy ? 'managed' : 'byok',
    supportedReasoningEfforts: profile.supportedReasoningEfforts ?? inferred,
  };
}
