/** The state of the profile editor, and what each edit changes in it. */
import {
  type CompactionPercent,
  compactionPercentText,
  parseCompactionPercent,
} from '@/sync/models/compactionThreshold';
import { byokSourceGroupKey, declareGroupCompressModel } from '@/sync/models/keyGroups';
import type { LlmProfile, LlmProfileInput } from '@/sync/models/llmProfile';
import { isSubscriptionModel } from '@/sync/models/modelFilters';
import { buildLlmProfileFromPreset } from '@/sync/models/profileFromPreset';
import { profileInputFromDisplay } from '@/sync/models/profileInputFromDisplay';
import {
  findLlmProviderPresetByProfile,
  getLlmProviderPreset,
  isCustomLlmProviderPreset,
} from '@/sync/models/providerPresets';
import type { LlmPresetModel, LlmProviderPreset } from '@/sync/models/providerPresetTable';
import {
  type DiscoveredGroup,
  type DiscoveredModel,
  discoveredProfileId,
  type ModelDiscovery,
} from '@/sync/ops/profiles';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { randomUUID } from '@/utils/randomUUID';
import {
  type Discovery,
  type DiscoveryNotice,
  effectiveCompressModelId,
  NO_DISCOVERY,
  tickedModels,
} from './discoveredModels';

const FIRST_PROVIDER_ID = 'deepseek';

export type ApiFormat = LlmProfileInput['api_format'];
export type Endpoint = LlmProfileInput['chat'];

export type ProfileEditorState = {
  /** Whether the draft is an existing profile of the machine. */
  isEditing: boolean;
  /** The draft as it was opened. For an existing profile, only the fields that differ from this are saved. */
  opened: LlmProfileInput;
  draft: LlmProfileInput;
  provider: LlmProviderPreset;
  /** Whether the user has chosen the provider in this dialog, so that its models replace the profile's own. */
  isProviderChosen: boolean;
  chatModelId: string;
  compressModelId: string;
  keyText: string;
  /** The address of the provider's list of models, needed only to discover them. */
  modelsUrl: string;
  /** The format of that list; null for the one of the provider's preset. */
  catalogDialect: 'new-api' | 'openai' | null;
  isAdvancedOpen: boolean;
  /** Becomes false once the user types a name. */
  nameFollowsModel: boolean;
  compactionText: string;
  discovery: Discovery;
};

/** Choices that are kept for the next time the editor opens. */
export type KeptChoices = Pick<ProfileEditorState, 'catalogDialect'> & Pick<Discovery, 'compressChoice'>;

export const NO_KEPT_CHOICES: KeptChoices = { catalogDialect: null, compressChoice: null };

export function openProfileEditor(
  target: LlmProfile | 'new',
  { catalogDialect, compressChoice }: KeptChoices = NO_KEPT_CHOICES,
): ProfileEditorState {
  const common = {
    isProviderChosen: false,
    keyText: '',
    modelsUrl: '',
    catalogDialect,
    discovery: { ...NO_DISCOVERY, compressChoice },
  };
  const firstProvider = getLlmProviderPreset(FIRST_PROVIDER_ID);
  if (target === 'new') {
    const draft = buildLlmProfileFromPreset({ id: randomUUID(), provider: firstProvider, apiKey: '' });
    return {
      ...common,
      isEditing: false,
      opened: draft,
      draft,
      provider: firstProvider,
      chatModelId: firstProvider.defaultModelId,
      compressModelId: firstProvider.compressModelId,
      isAdvancedOpen: false,
      nameFollowsModel: true,
      compactionText: '',
    };
  }
  const draft = profileInputFromDisplay(target);
  return {
    ...common,
    isEditing: true,
    opened: draft,
    draft,
    provider: findLlmProviderPresetByProfile(draft) ?? firstProvider,
    chatModelId: draft.chat.model,
    compressModelId: draft.compress.model,
    isAdvancedOpen: true,
    nameFollowsModel: false,
    compactionText: compactionPercentText(draft.compaction_threshold_fraction),
  };
}

export function keptChoices({ catalogDialect, discovery }: ProfileEditorState): KeptChoices {
  return { catalogDialect, compressChoice: discovery.compressChoice };
}

/** No other edit changes the draft's address to that of another provider. */
export function chooseProvider(state: ProfileEditorState, presetId: string): ProfileEditorState {
  const provider = getLlmProviderPreset(presetId);
  const chosen = withoutDiscovery({
    ...state,
    provider,
    isProviderChosen: true,
    chatModelId: provider.defaultModelId,
    compressModelId: provider.compressModelId,
    modelsUrl: '',
    isAdvancedOpen: state.isAdvancedOpen || isCustomLlmProviderPreset(provider.id),
  });
  return { ...chosen, draft: buildDraft(chosen) };
}

export function chooseChatModel(state: ProfileEditorState, chatModelId: string): ProfileEditorState {
  return rebuiltAtItsEndpoint({ ...state, chatModelId });
}

/**
 * Sets the key of both endpoints, unless they belong to different providers. Pasted keys may be surrounded by
 * spaces.
 */
export function typeKey(state: ProfileEditorState, keyText: string): ProfileEditorState {
  const { draft } = state;
  const api_key = keyText.trim();
  const withKey = isSameHost(draft.compress, draft.chat)
    ? atBoth(draft, { api_key })
    : { ...draft, chat: { ...draft.chat, api_key } };
  return withoutDiscovery({ ...state, keyText, draft: withKey });
}

export function typeCustomBaseUrl(state: ProfileEditorState, base_url: string): ProfileEditorState {
  return withoutDiscovery({ ...state, draft: atBoth(state.draft, { base_url }) });
}

export function chooseApiFormat(state: ProfileEditorState, api_format: ApiFormat): ProfileEditorState {
  return withoutDiscovery({ ...state, draft: { ...state.draft, api_format } });
}

export function typeModelsUrl(state: ProfileEditorState, modelsUrl: string): ProfileEditorState {
  return withoutDiscovery({ ...state, modelsUrl });
}

export function chooseGatewayCatalog(state: ProfileEditorState, isGateway: boolean): ProfileEditorState {
  return withoutDiscovery({ ...state, catalogDialect: isGateway ? 'new-api' : 'openai' });
}

export function changeChatEndpoint(state: ProfileEditorState, chat: Endpoint): ProfileEditorState {
  return withoutDiscovery({ ...state, draft: { ...state.draft, chat } });
}

/** For fields that don't affect the discovery of models. */
export function changeDraft(state: ProfileEditorState, fields: Partial<LlmProfileInput>): ProfileEditorState {
  return { ...state, draft: { ...state.draft, ...fields } };
}

export function typeName(state: ProfileEditorState, name: string): ProfileEditorState {
  return { ...changeDraft(state, { name }), nameFollowsModel: false };
}

export function modelsOnOffer({ discovery, provider }: ProfileEditorState): readonly LlmPresetModel[] {
  return discovery.models.length > 0 ? fetchedModels(discovery) : provider.models;
}

export function dialectInForce({ catalogDialect, provider }: ProfileEditorState): string | undefined {
  return catalogDialect ?? provider.catalogDialect;
}

/** A custom gateway has no models to discover until its address is entered. */
export function canDiscover({ keyText, provider, draft }: ProfileEditorState): boolean {
  return (
    keyText.trim() !== '' && (!isCustomLlmProviderPreset(provider.id) || draft.chat.base_url.trim() !== '')
  );
}

/** Returns what a machine needs to request the provider's models, or null if the API format doesn't support it. */
export function discoveryRequest(state: ProfileEditorState): ModelDiscovery | null {
  const { draft, provider, keyText, modelsUrl } = state;
  if (draft.api_format === 'gemini') return null;
  return {
    baseUrl: draft.chat.base_url || provider.baseUrl,
    apiKey: keyText.trim(),
    apiFormat: draft.api_format,
    modelsUrl: modelsUrl.trim() || undefined,
    catalogDialect: dialectInForce(state),
  };
}

export function beginDiscovery(state: ProfileEditorState, awaited: object): ProfileEditorState {
  const discovery = { ...state.discovery, isRunning: true, awaited, notice: null, error: '' };
  return { ...state, discovery };
}

export type DiscoveryOutcome =
  | { models: readonly DiscoveredModel[]; groups: readonly DiscoveredGroup[] }
  | { notice: DiscoveryNotice }
  | { error: string };

/** Ignores an outdated answer, since it belongs to another key or address. */
export function endDiscovery(
  state: ProfileEditorState,
  request: object,
  outcome: DiscoveryOutcome,
): ProfileEditorState {
  const ended = { ...state, discovery: { ...state.discovery, isRunning: false } };
  return state.discovery.awaited === request ? showDiscovered(ended, outcome) : ended;
}

export function showDiscovered(state: ProfileEditorState, outcome: DiscoveryOutcome): ProfileEditorState {
  const empty = withoutDiscovery(state);
  if (!('models' in outcome)) return { ...empty, discovery: { ...empty.discovery, ...outcome } };

  // Gateways list a model once for each channel that offers it.
  const models = [...new Map(outcome.models.map((model) => [model.id, model])).values()];
  const [first] = models;
  if (!first) return { ...empty, discovery: { ...empty.discovery, notice: 'noChatModels' } };
  const { groups } = outcome;
  const found = {
    ...empty,
    discovery: {
      ...empty.discovery,
      models,
      groups,
      openGroupIds: NO_DISCOVERY.openGroupIds,
      // Groups overlap and differ in price, so the user has to choose among them.
      tickedIds: new Set(groups.length > 0 ? [] : models.map(({ id }) => id)),
      search: '',
    },
  };
  // Looking at the list must not change an existing profile.
  if (state.isEditing && !state.isProviderChosen) return found;

  const isListed = (modelId: string) => models.some(({ id }) => id === modelId);
  const chatModelId = isListed(state.chatModelId) ? state.chatModelId : first.id;
  const compressModelId = isListed(state.compressModelId) ? state.compressModelId : chatModelId;
  return rebuiltAtItsEndpoint({ ...found, chatModelId, compressModelId });
}

/**
 * Creates a profile for each ticked model. The id is derived from endpoint and model, so adding a model again
 * creates no second profile.
 */
export function profilesOfTickedModels(state: ProfileEditorState): LlmProfileInput[] {
  const { draft, provider, keyText, compressModelId, discovery } = state;
  const { api_format: apiFormat } = draft;
  const baseUrl = draft.chat.base_url;
  const models = fetchedModels(discovery);
  const hasCompressModel = models.some(({ id }) => id === compressModelId);
  const profiles = tickedModels(discovery).map(({ id, name }) => ({
    ...buildLlmProfileFromPreset({
      id: discoveredProfileId(apiFormat === 'openai' ? 'openai' : 'anthropic', baseUrl, id),
      name: name || id,
      provider: { ...provider, baseUrl },
      apiKey: keyText.trim(),
      chatModelId: id,
      compressModelId: hasCompressModel ? compressModelId : id,
      fetchedModels: models,
    }),
    api_format: apiFormat,
  }));
  return declareGroupCompressModel(
    profiles,
    effectiveCompressModelId(discovery, compressModelId) ?? undefined,
  );
}

export type SaveProblem =
  | 'apiKeyRequired'
  | 'compressKeyRequired'
  | 'modelsRequired'
  | 'baseUrlRequired'
  | 'compactionPercentInvalid';

/**
 * Returns the profile to save, or the problem that prevents it.
 * @param current the machine's latest version of the profile, if it is newer than the opened one
 */
export function profileToSave(
  state: ProfileEditorState,
  current: LlmProfileInput = state.opened,
): { profile: LlmProfileInput } | { problem: SaveProblem } {
  const { opened, isEditing, isAdvancedOpen, discovery } = state;
  const compaction = compactionInForce(state);
  const draft = {
    ...state.draft,
    compaction_threshold_fraction: compaction.ok ? (compaction.fraction ?? null) : null,
  };
  if (!isEditing) {
    if (!draft.chat.api_key.trim()) return { problem: 'apiKeyRequired' };
    if (!isAdvancedOpen && discovery.models.length === 0) return { problem: 'modelsRequired' };
  }
  const profile = isEditing ? withEdits(current, opened, draft) : draft;
  const isMissing = (field: 'base_url' | 'model') =>
    !profile.chat[field].trim() && !(isEditing && profile.chat[field] === current.chat[field]);
  if (isMissing('base_url')) return { problem: 'baseUrlRequired' };
  if (isMissing('model')) return { problem: 'modelsRequired' };
  if (isEditing) {
    if (lacksKey(profile.chat, current.chat)) return { problem: 'apiKeyRequired' };
    if (lacksKey(profile.compress, current.compress)) return { problem: 'compressKeyRequired' };
  }
  return compaction.ok ? { profile } : { problem: 'compactionPercentInvalid' };
}

/** Returns the threshold to save. An unchanged threshold is kept, even if it could not be entered here. */
export function compactionInForce({ compactionText, opened }: ProfileEditorState): CompactionPercent {
  const { compaction_threshold_fraction: fraction } = opened;
  return compactionText === compactionPercentText(fraction)
    ? { ok: true, fraction: fraction ?? undefined }
    : parseCompactionPercent(compactionText);
}

/** Whether an empty key field keeps the machine's current key. */
export function keepsKey(
  { isEditing, opened, draft }: ProfileEditorState,
  side: 'chat' | 'compress',
): boolean {
  return isEditing && isSameHost(draft[side], opened[side]);
}

/** The machine may reuse its key only for the same provider. */
function lacksKey(endpoint: Endpoint, current: Endpoint): boolean {
  return !endpoint.api_key.trim() && endpoint.base_url.trim() !== '' && !isSameHost(endpoint, current);
}

function withEdits(
  current: LlmProfileInput,
  before: LlmProfileInput,
  after: LlmProfileInput,
): LlmProfileInput {
  const endpoint = (side: 'chat' | 'compress'): Endpoint => {
    const edited = withChangedFields(current[side], before[side], after[side]);
    // A key must be sent only to the address that it was typed for.
    return after[side].api_key.trim() ? { ...edited, base_url: after[side].base_url } : edited;
  };
  return {
    ...withChangedFields(current, before, after),
    chat: endpoint('chat'),
    compress: endpoint('compress'),
  };
}

function withChangedFields<Fields extends Record<string, unknown>>(
  current: Fields,
  before: Fields,
  after: Fields,
): Fields {
  const names = Object.keys({ ...before, ...after });
  const changed = names.filter((name) => !plainDataEqual(before[name], after[name]));
  return { ...current, ...Object.fromEntries(changed.map((name) => [name, after[name]])) };
}

function isSameHost(one: Endpoint, other: Endpoint): boolean {
  return hostOf(one.base_url) === hostOf(other.base_url);
}

function hostOf(address: string): string {
  const text = address.trim();
  return /^[a-z][a-z\d+.-]*:\/\/[^/?#]*/i.exec(text)?.[0].toLowerCase() ?? text;
}

type GroupCompress = {
  model: 'this' | 'none' | { name: string };
  /** Whether the group contains other profiles that could have the mark. */
  canSet: boolean;
};

/**
 * Returns which profile of the draft's group summarises for all, or null if the draft belongs to no group of
 * the user's own keys.
 */
export function groupCompressStatus(
  draft: LlmProfileInput,
  profiles: readonly LlmProfile[],
): GroupCompress | null {
  const own = profiles.filter(
    (profile) => !profile.isProxy && !isManaged(profile) && !isSubscriptionModel(profile),
  );
  const saved = own.find(({ id }) => id === draft.id);
  if (!saved) return null;
  const key = byokSourceGroupKey(saved);
  const others = own.filter((profile) => profile !== saved && byokSourceGroupKey(profile) === key);
  if (draft.is_compress_model) return { model: 'this', canSet: false };
  const marked = others.find(({ isCompressModel }) => isCompressModel);
  return { model: marked ? { name: marked.name } : 'none', canSet: others.length > 0 };
}

function isManaged({ sourceType }: LlmProfile): boolean {
  return sourceType === 'managed';
}

/** After a change of key or address, neither the discovered models nor a pending answer are valid. */
function withoutDiscovery(state: ProfileEditorState): ProfileEditorState {
  const { models, groups, tickedIds, notice, error } = NO_DISCOVERY;
  const discovery = { ...state.discovery, awaited: null, models, groups, tickedIds, notice, error };
  return { ...state, discovery };
}

/**
 * Choosing a model keeps the profile's endpoint, so that its key is sent to no other address and the profile
 * stays in its group.
 */
function rebuiltAtItsEndpoint(state: ProfileEditorState): ProfileEditorState {
  const { draft } = state;
  const built = buildDraft(state);
  const { api_format } = draft;
  const rebuilt = (side: 'chat' | 'compress'): Endpoint => {
    const { api_key, base_url } = draft[side];
    return { ...draft[side], ...built[side], api_key, base_url };
  };
  return {
    ...state,
    draft: { ...draft, ...built, api_format, chat: rebuilt('chat'), compress: rebuilt('compress') },
  };
}

function buildDraft(state: ProfileEditorState): LlmProfileInput {
  const { draft, provider, chatModelId, compressModelId, keyText, nameFollowsModel } = state;
  const offered = modelsOnOffer(state);
  const isKnown = [...offered, ...provider.models].some(({ id }) => id === compressModelId);
  // A profile may summarise with a model that no list contains, which the provider's first model would
  // otherwise replace.
  const own = !isKnown && compressModelId === draft.compress.model ? [modelOf(draft.compress)] : [];
  return buildLlmProfileFromPreset({
    id: draft.id,
    name: nameFollowsModel ? undefined : draft.name,
    provider,
    apiKey: keyText.trim(),
    chatModelId,
    compressModelId,
    fetchedModels: [...offered, ...own],
  });
}

function modelOf({ model, max_tokens, context_window_tokens }: Endpoint): LlmPresetModel {
  return {
    id: model,
    name: model,
    maxOutputTokens: max_tokens,
    contextWindowTokens: context_window_tokens,
  };
}

function fetchedModels({ models }: Discovery): LlmPresetModel[] {
  return models.map(({ id, name }) => ({ id, name: name || id }));
}

function atBoth(draft: LlmProfileInput, fields: Partial<Endpoint>): LlmProfileInput {
  return { ...draft, chat: { ...draft.chat, ...fields }, compress: { ...draft.compress, ...fields } };
}
