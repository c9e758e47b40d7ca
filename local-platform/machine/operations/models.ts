/**
 * The machine's models: those that came with it, and the profiles that the user saves. Their endpoints are never
 * called.
 */
import { z } from 'zod';
import type { RecordStore } from '../../contract';
import {
  CONTEXT_WINDOW_TOKENS,
  DEFAULT_MODEL_ID,
  DEFAULT_MODEL_KEY,
  defaultModelId,
  ONLY_MODEL_KEY,
} from '../sessions';
import { READY_VENDOR, SIGN_IN_VENDOR } from '../subscriptions';
import { keepProfileKey } from '../vault';
import { mediaBackends } from './backends';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const EFFORTS = ['default', 'low', 'medium', 'high', 'xhigh', 'max'];

/**
 * Builds a ready-made model in the camelCase form that clients receive, not in the snake_case form
 * of a saved profile. The same endpoint object serves as chat and compress, so a variant must copy
 * it rather than write to it, or a change to one would show in the other.
 */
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

type ReadyModel = ReturnType<typeof model> & {
  pickerGroup?: string;
  quotaSummary?: string;
  quotaUnsupported?: boolean;
  isCompressModel?: boolean;
};

const MODELS: ReadyModel[] = [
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
  { ...model(`sub-${READY_VENDOR}:stand-in`, 'Stand-in, by subscription', true), isSubscription: true },
  { ...model(`sub-${SIGN_IN_VENDOR}:stand-in`, 'Stand-in, by ChatGPT', true), isSubscription: true },
];

/** A gateway offers many models with one key. One of them summarises conversations for the others. */
const GATEWAY = { pickerGroup: 'Greenhouse gateway', quotaUnsupported: true };
const GATEWAY_KEY = '••••7f3a';
/**
 * The position in the list decides the abilities: even positions think (Fern, Ivy, Clover, Thyme),
 * and the first three (Fern, Moss, Ivy) see images. Reordering the names changes both.
 */
const GATEWAY_MODELS: ReadyModel[] = [
  'Fern',
  'Moss',
  'Ivy',
  'Lichen',
  'Clover',
  'Sorrel',
  'Thyme',
  'Bracken',
].map((name, index) => {
  const plain = model(`gateway-${name.toLowerCase()}`, name, index % 2 === 0);
  const endpoint = { ...plain.chat, base_url: 'https://gateway.example/v1', api_key_masked: GATEWAY_KEY };
  return {
    ...plain,
    ...GATEWAY,
    chat: endpoint,
    compress: endpoint,
    supportsVision: index < 3,
    isCompressModel: name === 'Moss',
  };
});

/** The models that came with the machine. Once the user saves one of them, the saved profile counts. */
const READY_MODELS = [...MODELS, ...GATEWAY_MODELS];

const isReady = (id: string) => READY_MODELS.some((ready) => ready.id === id);

/** The managed models on offer. Users may replace the list. */
const MANAGED_CATALOGUE = MODELS.filter(({ isProxy }) => isProxy).map(({ id, name }) => ({ id, name }));
const catalogueRow = z.looseObject({ id: z.string() });
type CatalogueRow = z.infer<typeof catalogueRow>;
const CATALOGUE_KEY = 'machine/managed-catalogue';

/**
 * An api_key of spaces alone is trimmed to an empty one, and so also leaves the stored key
 * unchanged.
 */
const endpointSchema = z.object({
  /** A reference into the vault. An empty one leaves the key unchanged. */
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
export type Profile = z.infer<typeof profileSchema>;

export const PROFILE_PREFIX = 'machine/profile/';
/** Marks a deleted profile that came with the machine. */
const DELETED_PREFIX = 'machine/deleted-profile/';
const LIGHT_KEY = 'machine/light-model';

/** The model that summarises long conversations for a group of models with the same key. */
const compressKey = (group: string) => `machine/compress-model/${group}`;

/** The models of a subscription that can summarise long conversations. */
const COMPACTING_MODELS = ['stand-in-small', 'stand-in-swift'];
const compactingKey = (vendor: string) => `machine/compacting/${vendor}`;

/** A provider's plan, as its plugin declares it. */
const planSchema = z.object({
  profilePresets: z.object({
    name: z.string(),
    compressModelId: z.string(),
    models: z.array(z.object({ id: z.string(), name: z.string() })),
  }),
});

const ofProfile = z.object({ profileId: z.string() });

/** A model's name, and who bills its calls and through which route they go. */
export function describeModel(store: RecordStore, id: string) {
  const model = READY_MODELS.find((model) => model.id === id);
  const name = store.get<Profile>(PROFILE_PREFIX + id)?.name ?? model?.name ?? '';
  if (model?.isProxy) return { name, billing: 'platform', requestPath: 'serverRelay' };
  return { name, billing: model?.isSubscription ? 'subscription' : 'byok', requestPath: 'direct' };
}

/** One edition of the app uses a single model, from its own vendor, and hides all others. */
export function addOnlyModel(store: RecordStore): void {
  const id = 'deepseek-v4-flash';
  // A profile that is already there stays as it is, with the user's changes, and no second key
  // goes into the vault on a later call.
  if (store.get(PROFILE_PREFIX + id)) return;
  store.set(PROFILE_PREFIX + id, {
    id,
    name: 'Stand-in, the only one',
    ...chatModel(id, keepProfileKey(store, 'made-up-key-5f0c'), 'https://api.deepseek.com'),
  } satisfies Profile);
  store.set(ONLY_MODEL_KEY, id);
}

/** The remaining fields of a text model's profile. */
function chatModel(
  model: string,
  api_key: string,
  base_url: string,
  compressModel = model,
): Omit<Profile, 'id' | 'name'> {
  const chat = { api_key, base_url, model, temperature: 1, max_tokens: 8192 };
  return {
    chat,
    compress: { ...chat, model: compressModel },
    supports_vision: false,
    supports_computer_use: false,
    supports_function_calling: true,
    supports_image_output: false,
    thinking: false,
    api_format: 'openai',
  };
}

export const modelOperations = ({
  store,
  vault,
  subscriptions,
  plugins,
  events,
}: MachineParts): Operations => {
  /** An operation after which clients load the list of models again. */
  const change = <S extends z.ZodType>(shape: S, run: (params: z.output<S>) => unknown) =>
    operation(shape, (params) => {
      // The event follows the change, so that a client which reloads at once finds the new state.
      // If run throws, no event goes out; an answer with success false still sends one. run has to
      // finish synchronously, because a promise isn't awaited here and the event would come before
      // its work is done.
      const answer = run(params);
      events.modelsChanged();
      return answer;
    });

  const saved = () => store.entries<Profile>(PROFILE_PREFIX).map(([, profile]) => profile);
  const find = (id: string) => store.get<Profile>(PROFILE_PREFIX + id);

  // Takes the vault reference out before an endpoint goes to a client, and shows the end of the
  // key instead. An empty reference gives an empty mask.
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

  /**
   * The reason why a profile can't be saved, or null. A key in plain text is refused, so that no client comes to rely
   * on sending one.
   */
  const refusalOf = ({ name, chat, compress }: Profile) =>
    [chat, compress].some(({ api_key: key }) => key && vault.hint(key) === undefined)
      ? `The key of ${name} is not in the vault.`
      : null;

  // Writes a profile over the one with the same id. It checks no key itself, so callers have to
  // run refusalOf first or bring a reference fresh from the vault, as apply-profile-preset does.
  const save = (profile: Profile) => {
    const old = find(profile.id);
    // Saving a profile brings a deleted ready-made model back into the list.
    store.delete(DELETED_PREFIX + profile.id);
    // Chat and compress are filled in separately, each from its own old endpoint. If a new profile
    // has no chat key, the key stays empty, which list-profiles reports as missingCredential once
    // a model that the user added is the default.
    const withKey = (endpoint: Endpoint, known?: Endpoint) => ({
      ...endpoint,
      api_key: endpoint.api_key || (known?.api_key ?? ''),
    });
    store.set(PROFILE_PREFIX + profile.id, {
      ...profile,
      chat: withKey(profile.chat, old?.chat),
      compress: withKey(profile.compress, old?.compress),
    });
    // Each group has one summariser, and the last profile saved with the flag takes the role. A
    // profile without a picker group belongs to the group of its base URL. listed looks the choice
    // up by the same rule, so the two must change together.
    if (profile.is_compress_model) {
      store.set(compressKey(profile.picker_group || profile.chat.base_url), profile.id);
    }
  };

  // Joins the ready-made models on offer, overlaid with what the user saved over them, and the
  // profiles that the user added. Then it settles which profile of a group summarises.
  const listed = () => {
    const isOffered = ({ id, isProxy, isSubscription }: ReadyModel) => {
      if (store.get(DELETED_PREFIX + id)) return false;
      // The colon after the vendor keeps a vendor from matching another whose name merely begins
      // the same way.
      if (isSubscription) return subscriptions.connected().some((vendor) => id.startsWith(`sub-${vendor}:`));
      return !isProxy || catalogue().some((row) => row.id === id);
    };
    const offered = READY_MODELS.filter(isOffered).map((ready) => {
      const changed = find(ready.id);
      if (!changed) return ready;
      // ready comes first in the result below, so what a profile can't express, such as
      // quotaSummary or supportsFastMode, survives the overlay.
      const { chat, compress, ...rest } = shown(changed);
      // The key of a ready-made model was never in the vault.
      const withKey = (endpoint: typeof chat) => ({
        ...endpoint,
        api_key_masked: endpoint.api_key_masked || ready.chat.api_key_masked,
      });
      return { ...ready, ...rest, chat: withKey(chat), compress: withKey(compress) };
    });
    // Saved versions of ready-made models are left out here, because they were merged above or are
    // not on offer.
    const added = saved().filter(({ id }) => !isReady(id));
    return [...offered, ...added.map(shown)].map((profile) => {
      // A stored choice overrules the flags of the whole group. If 'gateway-fern' is saved with
      // the flag in 'Greenhouse gateway', Fern is marked and Moss loses its built-in mark. Without
      // a stored choice, each profile keeps its own flag.
      const compressId = store.get<string>(compressKey(profile.pickerGroup || profile.chat.base_url));
      return compressId ? { ...profile, isCompressModel: profile.id === compressId } : profile;
    });
  };

  // An empty list that the user saved counts as a list and hides the managed models. The built-in
  // one returns only when the record is deleted.
  const catalogue = () => store.get<CatalogueRow[]>(CATALOGUE_KEY) ?? MANAGED_CATALOGUE;

  return {
    'get-model-config': operation(NO_PARAMS, () => ({ success: true, models: catalogue() })),

    'set-model-config': change(z.object({ models: z.array(catalogueRow) }), ({ models }) => {
      store.set(CATALOGUE_KEY, models);
      return { success: true };
    }),

    'reset-model-config': change(NO_PARAMS, () => {
      store.delete(CATALOGUE_KEY);
      return { success: true };
    }),

    // The managed profiles are always up to date.
    'refresh-proxy-profiles': operation(NO_PARAMS, () => ({ success: true })),

    'list-profiles': operation(NO_PARAMS, () => {
      // isDefault is set anew on every profile, because the value from model() knows only the
      // built-in default.
      const defaultProfileId = defaultModelId(store);
      const profiles = listed().map((profile) => ({
        ...profile,
        isDefault: profile.id === defaultProfileId,
      }));
      const found = profiles.find(({ id }) => id === defaultProfileId);
      // Only a model that the user added can be reported as lacking its key. Ready-made ones have
      // none in the vault, so a saved version with an empty key is normal. A default that is not
      // listed, for instance because its vendor is no longer connected, is 'retired'.
      const hasNoKey = !isReady(defaultProfileId) && find(defaultProfileId)?.chat.api_key === '';
      const reason = found ? (hasNoKey ? 'missingCredential' : null) : 'retired';
      const summariser = profiles.find((profile) => profile.isCompressModel);
      const lightId = store.get<string>(LIGHT_KEY);
      return {
        ...mediaBackends(store, subscriptions),
        subscriptionCompress: Object.fromEntries(
          subscriptions.connected().map((vendor) => [
            vendor,
            {
              auto: COMPACTING_MODELS[0],
              selected: store.get<string>(compactingKey(vendor)) ?? null,
              candidates: COMPACTING_MODELS,
            },
          ]),
        ),
        lightModel: {
          selected: lightId ? { profileId: lightId } : null,
          auto: summariser && { profileId: summariser.id, lane: 'compress', model: summariser.name },
        },
        defaultIsAutomatic: !store.get<string>(DEFAULT_MODEL_KEY),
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

    'set-subscription-compress': operation(
      z.object({ vendor: z.string(), model: z.string().nullable() }),
      ({ vendor, model }) => {
        if (model === null) store.delete(compactingKey(vendor));
        else store.set(compactingKey(vendor), model);
        return { success: true };
      },
    ),

    'apply-profile-preset': change(
      z.object({ pluginId: z.string(), apiKey: z.string().min(1), region: z.string().optional() }),
      ({ pluginId, apiKey, region = 'all' }) => {
        const { data } = planSchema.safeParse(plugins.find(pluginId));
        if (!data) return { success: false, error: `${pluginId} has no models to add.` };
        // Checked before the vault is touched, so a refused key is never stored.
        if (!apiKey.startsWith('gh-')) return { success: false, error: 'This is no key of the plan.' };
        const presets = data.profilePresets;
        const { reference } = vault.keepProfileKey(apiKey);
        const baseUrl = `https://${region}.${pluginId}.example/v1`;
        // The plugin's id in front keeps equal model ids of different plans apart, and makes a
        // second run with a new key replace the same profiles instead of adding more.
        const profiles = presets.models.map(({ id, name }) => ({
          id: `${pluginId}:${id}`,
          name,
          ...chatModel(id, reference, baseUrl, presets.compressModelId),
          picker_group: presets.name,
        }));
        profiles.forEach(save);
        return { success: true, count: profiles.length, promotedDefault: false };
      },
    ),

    'save-profile': change(z.object({ profile: profileSchema }), ({ profile }) => {
      const error = refusalOf(profile);
      if (error) return { success: false, error };
      save(profile);
      return { success: true };
    }),

    'save-profiles-batch': change(z.object({ profiles: z.array(profileSchema) }), ({ profiles }) => {
      // The whole batch is checked first, so one bad key means that nothing is saved.
      const error = profiles.map(refusalOf).find((refusal) => refusal !== null);
      if (error) return { success: false, error };
      // Profiles that the user already has are skipped, not overwritten. With p1 saved, a batch of
      // p1 and p2 gives p2 in addedIds and p1 in skippedIds. A ready-made model counts as new
      // until the user has saved a version of it.
      const added = profiles.filter(({ id }) => !find(id));
      added.forEach(save);
      const addedIds = added.map(({ id }) => id);
      const skippedIds = profiles.map(({ id }) => id).filter((id) => !addedIds.includes(id));
      return { success: true, addedIds, skippedIds };
    }),

    'delete-profile': change(ofProfile, ({ profileId }) => {
      if (!listed().some(({ id }) => id === profileId))
        return { success: false, error: `There is no profile ${profileId}.` };
      store.delete(PROFILE_PREFIX + profileId);
      // Removing the saved version alone would uncover the ready-made model again, so a mark hides
      // it until a profile with this id is saved.
      if (isReady(profileId)) store.set(DELETED_PREFIX + profileId, true);
      return { success: true };
    }),

    'set-default-profile': change(ofProfile, ({ profileId }) => {
      if (!find(profileId) && !isReady(profileId))
        return { success: false, error: `There is no profile ${profileId}.` };
      store.set(DEFAULT_MODEL_KEY, profileId);
      return { success: true };
    }),

    'set-light-model': operation(z.object({ profileId: z.string().nullable() }), ({ profileId }) => {
      // An empty id clears the choice just as null does.
      if (profileId) store.set(LIGHT_KEY, profileId);
      else store.delete(LIGHT_KEY);
      return { success: true };
    }),

    'reset-default-profile': change(NO_PARAMS, () => {
      store.delete(DEFAULT_MODEL_KEY);
      return { success: true };
    }),
  };
};
