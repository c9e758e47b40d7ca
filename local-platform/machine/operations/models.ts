/** The machine's models: those that it came with, and the profiles that the user saves. No endpoint is ever called. */
import { z } from 'zod';
import type { RecordStore } from '../../contract';
import { CONTEXT_WINDOW_TOKENS, DEFAULT_MODEL_ID } from '../sessions';
import { videoBackend } from './backends';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';
import { QUOTA_VENDOR } from './snapshot';

const EFFORTS = ['default', 'low', 'medium', 'high', 'xhigh', 'max'];

const model = (id: string, name: string, thinking: boolean) => {
  const endpoint = {
    api_key_masked: '',
    base_url: 'http://localhost',
    model: id,
    temperature: 1,
    max_tokens: 8192,
    context_window_tokens: CONTEXT_WINDOW_TOKENS,
  };
  return {
    id,
    name,
    chat: endpoint,
    compress: endpoint,
    thinking,
    isProxy: false,
    isSubscription: false,
    isDefault: id === DEFAULT_MODEL_ID,
    apiFormat: 'openai',
    supportsVision: true,
    supportsComputerUse: false,
    supportsFastMode: true,
    supportedReasoningEfforts: thinking ? EFFORTS : ['default'],
  };
};

const MODELS = [
  model(DEFAULT_MODEL_ID, 'Stand-in', false),
  model('stand-in-thinking', 'Stand-in, thinking', true),
  model('stand-in-long', 'Stand-in with a long name and an even longer memory', true),
  { ...model('stand-in-managed', 'Stand-in, paid from the balance', false), isProxy: true },
  {
    ...model('stand-in-team', 'Stand-in, shared by a team', false),
    isProxy: true,
    pickerGroup: 'Garden club',
    quotaSummary: 'Team · 62% left this week · 5 h: 80%',
  },
  { ...model(`sub-${QUOTA_VENDOR}:stand-in`, 'Stand-in, by subscription', true), isSubscription: true },
];

/** The managed models that are offered. Users may replace the list. */
const MANAGED_CATALOGUE = MODELS.filter(({ isProxy }) => isProxy).map(({ id, name }) => ({ id, name }));
const catalogueRow = z.looseObject({ id: z.string() });
type CatalogueRow = z.infer<typeof catalogueRow>;
const CATALOGUE_KEY = 'machine/managed-catalogue';

const SKETCHES = { key: 'sketches', label: 'Stand-in for sketches', available: true };
const MEDIA = {
  imageBackend: { selected: SKETCHES.key, candidates: [SKETCHES] },
  visionBackend: { selected: null, candidates: [SKETCHES] },
};

const endpointSchema = z.object({
  /** A reference into the vault; empty leaves the key as it is. */
  api_key: z.string().trim(),
  base_url: z.string(),
  model: z.string(),
  temperature: z.number(),
  max_tokens: z.number(),
  context_window_tokens: z.number().optional(),
});
type Endpoint = z.infer<typeof endpointSchema>;

const profileSchema = z.object({
  id: z.string().min(1),
  name: z.string(),
  chat: endpointSchema,
  compress: endpointSchema,
  supports_vision: z.boolean(),
  supports_computer_use: z.boolean(),
  supports_function_calling: z.boolean(),
  supports_image_output: z.boolean(),
  thinking: z.boolean(),
  api_format: z.enum(['anthropic', 'openai', 'gemini']),
  picker_group: z.string().nullish(),
  is_compress_model: z.boolean().optional(),
  compaction_threshold_fraction: z.number().nullish(),
});
type Profile = z.infer<typeof profileSchema>;

const PROFILE_PREFIX = 'machine/profile/';
const DEFAULT_KEY = 'machine/default-profile';

const ofProfile = z.object({ profileId: z.string() });

/** What a model is called, and who is paid for its calls by which way. */
export function describeModel(store: RecordStore, id: string) {
  const model = MODELS.find((model) => model.id === id);
  const name = model?.name ?? store.get<Profile>(PROFILE_PREFIX + id)?.name ?? '';
  if (model?.isProxy) return { name, billing: 'platform', requestPath: 'serverRelay' };
  return { name, billing: model?.isSubscription ? 'subscription' : 'byok', requestPath: 'direct' };
}

export const modelOperations = ({ store, vault }: MachineParts): Operations => {
  const saved = () => store.entries<Profile>(PROFILE_PREFIX).map(([, profile]) => profile);
  const find = (id: string) => store.get<Profile>(PROFILE_PREFIX + id);

  const shownEndpoint = ({ api_key: key, ...endpoint }: Endpoint) => ({
    ...endpoint,
    api_key_masked: key && `••••${vault.hint(key)}`,
  });
  const shown = (profile: Profile) => ({
    id: profile.id,
    name: profile.name,
    chat: shownEndpoint(profile.chat),
    compress: shownEndpoint(profile.compress),
    thinking: profile.thinking,
    isProxy: false,
    isSubscription: false,
    apiFormat: profile.api_format,
    supportsVision: profile.supports_vision,
    supportsComputerUse: profile.supports_computer_use,
    supportsFunctionCalling: profile.supports_function_calling,
    supportsImageOutput: profile.supports_image_output,
    supportedReasoningEfforts: profile.thinking ? EFFORTS : ['default'],
    pickerGroup: profile.picker_group ?? undefined,
    isCompressModel: profile.is_compress_model ?? false,
    compactionThresholdFraction: profile.compaction_threshold_fraction ?? null,
  });

  /** Why a profile can't be saved, or null. A key in the open is refused, so that no client gets used to sending one. */
  const refusalOf = ({ name, chat, compress }: Profile) =>
    [chat, compress].some(({ api_key: key }) => key && vault.hint(key) === undefined)
      ? `The key of ${name} is not in the vault.`
      : null;

  const save = (profile: Profile) => {
    const old = find(profile.id);
    const withKey = (endpoint: Endpoint, known?: Endpoint) => ({
      ...endpoint,
      api_key: endpoint.api_key || (known?.api_key ?? ''),
    });
    store.set(PROFILE_PREFIX + profile.id, {
      ...profile,
      chat: withKey(profile.chat, old?.chat),
      compress: withKey(profile.compress, old?.compress),
    });
  };

  const catalogue = () => store.get<CatalogueRow[]>(CATALOGUE_KEY) ?? MANAGED_CATALOGUE;

  return {
    'get-model-config': operation(NO_PARAMS, () => ({ success: true, models: catalogue() })),

    'set-model-config': operation(z.object({ models: z.array(catalogueRow) }), ({ models }) => {
      store.set(CATALOGUE_KEY, models);
      return { success: true };
    }),

    'reset-model-config': operation(NO_PARAMS, () => {
      store.delete(CATALOGUE_KEY);
      return { success: true };
    }),

    'list-profiles': operation(NO_PARAMS, () => {
      const defaultProfileId = store.get<string>(DEFAULT_KEY) ?? DEFAULT_MODEL_ID;
      const offered = MODELS.filter(
        ({ id, isProxy }) => !isProxy || catalogue().some((row) => row.id === id),
      );
      const profiles = [...offered, ...saved().map(shown)].map((profile) => ({
        ...profile,
        isDefault: profile.id === defaultProfileId,
      }));
      const found = profiles.find(({ id }) => id === defaultProfileId);
      const hasNoKey = find(defaultProfileId)?.chat.api_key === '';
      const reason = found ? (hasNoKey ? 'missingCredential' : null) : 'retired';
      return {
        ...MEDIA,
        videoBackend: videoBackend(store),
        profiles,
        defaultProfileId,
        defaultProfileStatus: {
          id: defaultProfileId,
          valid: reason === null,
          reason,
          name: found?.name ?? null,
        },
      };
    }),

    'save-profile': operation(z.object({ profile: profileSchema }), ({ profile }) => {
      const error = refusalOf(profile);
      if (error) return { success: false, error };
      save(profile);
      return { success: true };
    }),

    'save-profiles-batch': operation(z.object({ profiles: z.array(profileSchema) }), ({ profiles }) => {
      const error = profiles.map(refusalOf).find((refusal) => refusal !== null);
      if (error) return { success: false, error };
      const added = profiles.filter(({ id }) => !find(id));
      added.forEach(save);
      const addedIds = added.map(({ id }) => id);
      const skippedIds = profiles.map(({ id }) => id).filter((id) => !addedIds.includes(id));
      return { success: true, addedIds, skippedIds };
    }),

    'delete-profile': operation(ofProfile, ({ profileId }) => {
      if (!find(profileId)) return { success: false, error: `There is no profile ${profileId}.` };
      store.delete(PROFILE_PREFIX + profileId);
      return { success: true };
    }),

    'set-default-profile': operation(ofProfile, ({ profileId }) => {
      const isListed = !!find(profileId) || MODELS.some(({ id }) => id === profileId);
      if (!isListed) return { success: false, error: `There is no profile ${profileId}.` };
      store.set(DEFAULT_KEY, profileId);
      return { success: true };
    }),

    'reset-default-profile': operation(NO_PARAMS, () => {
      store.delete(DEFAULT_KEY);
      return { success: true };
    }),
  };
};
