/** Where a machine's models come from: a subscription, the platform or a key of the user's. Each source is shown as one card. */
import { t } from '@/text';
import { parseUrl } from '../server/endpointPolicy';
import type { LlmProfile } from './llmProfile';
import type { LightModelInfo, MediaBackendCandidate, MediaBackendInfo } from './modelBackends';
import { isSubscriptionModel, subscriptionVendorId } from './modelFilters';
import { poolDetails, splitPoolTitle } from './teamPoolQuota';
import type { VendorQuotas } from './vendorQuota';

export type ModelCapability = 'chat' | 'vision' | 'image' | 'video';

export type BalanceNumbers = { balanceYuan: number; totalTopUp?: number; totalUsed?: number };

/** What the app knows of a machine's models, and what is left of their quotas. */
export type ModelSourcesData = {
  profiles: readonly LlmProfile[];
  defaultProfileId: string;
  defaultProfileValid?: boolean;
  /** False when the user has chosen the default. */
  defaultIsAutomatic?: boolean;
  lightModel?: LightModelInfo;
  visionBackend?: MediaBackendInfo;
  imageBackend?: MediaBackendInfo;
  videoBackend?: MediaBackendInfo;
  signedIn: boolean;
  labels: {
    managed: string;
    subscription: (vendorTitle: string) => string;
    key: (provider: string) => string;
  };
  /** Null without a machine. */
  vendorQuota?: VendorQuotas | null;
  /** The balance in words. */
  managedBalance?: string | null;
  managedBalanceStatus?: BalanceNumbers | null;
};

export type SourceModel = {
  key: string;
  name: string;
  caps: ModelCapability[];
  note: string | null;
  /** Set for a model that is in the machine's list. */
  profileId?: string;
  /** Set for a model that only makes or reads media. */
  mediaKey?: string;
  available: boolean;
  /** It summarises for its group. */
  compress?: boolean;
};

export type ModelSource = {
  key: string;
  kind: 'subscription' | 'managed' | 'key';
  title: string;
  /** A capital letter. */
  avatar: string;
  usable: boolean;
  models: SourceModel[];
  /** The profiles that use the key of a key source. */
  profileIds: string[];
  /** The vendor whose quota the machine reads for a key source. */
  quotaVendor?: string;
  /** Set on a key source whose provider doesn't report what is left. */
  quotaUnsupported?: boolean;
  /** What is left for the team of a team's source, as the machine words it. */
  quotaDetails?: string | null;
};

/** The platform's own source shows the initial of this name. */
const PLATFORM = 'Norvo';

const SUBSCRIPTION_VENDOR_TITLES = new Map([
  ['claude', 'Claude'],
  ['codex', 'ChatGPT'],
  ['antigravity', 'Gemini'],
]);

export const PROFILE_KEY = 'profile:';

const MEDIA_BACKENDS = [
  ['image', 'imageBackend'],
  ['vision', 'visionBackend'],
  ['video', 'videoBackend'],
] as const;

export function sourceKind(profile: LlmProfile): ModelSource['kind'] {
  if (isSubscriptionModel(profile)) return 'subscription';
  return profile.isProxy || profile.sourceType === 'managed' ? 'managed' : 'key';
}

export function vendorTitle(vendorId: string, profile?: LlmProfile): string {
  return profile?.subscriptionVendorTitle?.trim() || (SUBSCRIPTION_VENDOR_TITLES.get(vendorId) ?? vendorId);
}

/** Whether the machine's snapshot includes what is left for the model. */
export function readsVendorQuota(profile: LlmProfile): boolean {
  return isSubscriptionModel(profile) || !!profile.quotaVendor?.trim();
}

export function modelSourceLabels(): ModelSourcesData['labels'] {
  return {
    managed: t('modelV4.managedSource', { product: PLATFORM }),
    subscription: (vendor) => t('settingsSweep.vendorSubscription', { vendor }),
    key: (provider) => `${t('modelV4.kindKey')} · ${provider}`,
  };
}

/** What the model picker of a persona's conversation knows. It offers no media models. */
export function wobbaPickerData(
  profiles: readonly LlmProfile[],
  defaultModelId: string | null | undefined,
  signedIn: boolean,
): ModelSourcesData {
  return {
    profiles,
    defaultProfileId: defaultModelId ?? 'default',
    signedIn,
    labels: modelSourceLabels(),
  };
}

type CardHead = Omit<ModelSource, 'models' | 'profileIds'>;

/** Subscriptions first, then what the platform manages, then the user's keys; each in the order of its first model. */
export function buildSources(data: ModelSourcesData): ModelSource[] {
  const cards = new Map<string, ModelSource>();
  const cardOf = (head: CardHead): ModelSource => {
    const card = cards.get(head.key) ?? { ...head, models: [], profileIds: [] };
    cards.set(head.key, card);
    return card;
  };

  const teams = new Map<ModelSource, { group: string; summaries: (string | undefined)[] }>();
  for (const profile of data.profiles) {
    const card = cardOf(cardOfProfile(profile, data));
    card.models.push(modelOf(profile, card.usable));
    if (card.kind === 'key') addKeyProfile(card, profile);
    const group = profile.pickerGroup?.trim();
    if (card.kind !== 'managed' || !group) continue;
    const team = teams.get(card) ?? { group, summaries: [] };
    team.summaries.push(profile.quotaSummary);
    teams.set(card, team);
  }
  for (const [card, { group, summaries }] of teams) card.quotaDetails = poolDetails(group, summaries);

  const mediaCard = ({ kind, key, label }: MediaBackendCandidate): ModelSource | undefined => {
    switch (kind) {
      case 'subscription':
        return cards.get(`sub-${key.split(':')[0]}`);
      case 'managed':
        return cardOf(platformCard(data));
      case 'byok':
        return cardOf(keyCard(`media-key:${key}`, label, data.labels.key(label)));
      // The model itself is in the list already.
      case 'profile':
      case undefined:
        return undefined;
    }
  };
  for (const [capability, backend] of MEDIA_BACKENDS) {
    for (const candidate of data[backend]?.candidates ?? []) {
      const card = mediaCard(candidate);
      if (card) addMediaModel(card, capability, candidate);
    }
  }

  const ofKind = (kind: ModelSource['kind']) => [...cards.values()].filter((card) => card.kind === kind);
  return [...ofKind('subscription'), ...ofKind('managed'), ...ofKind('key')];
}

export type FoundModel = { source: ModelSource; model: SourceModel };

export function findProfile(
  sources: readonly ModelSource[],
  profileId: string | undefined,
): FoundModel | null {
  return profileId ? findModel(sources, (model) => model.profileId === profileId) : null;
}

/** @param key of a media backend */
export function findMedia(sources: readonly ModelSource[], key: string): FoundModel | null {
  if (key.startsWith(PROFILE_KEY)) return findProfile(sources, key.slice(PROFILE_KEY.length));
  return key ? findModel(sources, (model) => model.mediaKey === key) : null;
}

function findModel(
  sources: readonly ModelSource[],
  matches: (model: SourceModel) => boolean,
): FoundModel | null {
  for (const source of sources) {
    const model = source.models.find(matches);
    if (model) return { source, model };
  }
  return null;
}

function cardOfProfile(profile: LlmProfile, data: ModelSourcesData): CardHead {
  const group = profile.pickerGroup?.trim();
  switch (sourceKind(profile)) {
    case 'subscription': {
      const vendor = subscriptionVendorId(profile) ?? 'other';
      const name = vendorTitle(vendor, profile);
      const title = data.labels.subscription(name);
      return { key: `sub-${vendor}`, kind: 'subscription', title, avatar: initialOf(name), usable: true };
    }
    case 'managed': {
      if (!group) return platformCard(data);
      const { title } = splitPoolTitle(group);
      const key = `managed:${title}`;
      return { key, kind: 'managed', title, avatar: initialOf(title), usable: data.signedIn };
    }
    case 'key': {
      if (group) return keyCard(`key:group:${group}`, group, group);
      const endpoint = profile.chat.base_url.trim() || profile.id;
      const provider = parseUrl(endpoint)?.host || endpoint;
      const maskedKey = profile.chat.api_key_masked?.trim() ?? '';
      return keyCard(`key:${endpoint}|${maskedKey}`, provider, data.labels.key(provider));
    }
  }
}

function platformCard({ labels, signedIn }: ModelSourcesData): CardHead {
  return {
    key: 'managed',
    kind: 'managed',
    title: labels.managed,
    avatar: initialOf(PLATFORM),
    usable: signedIn,
  };
}

function keyCard(key: string, provider: string, title: string): CardHead {
  return { key, kind: 'key', title, avatar: initialOf(provider), usable: true };
}

function modelOf(profile: LlmProfile, available: boolean): SourceModel {
  const { id, name, description, supportsVision, supportsImageOutput, isCompressModel } = profile;
  const caps: ModelCapability[] = ['chat'];
  if (supportsVision) caps.push('vision');
  if (supportsImageOutput) caps.push('image');
  return {
    key: PROFILE_KEY + id,
    name,
    caps,
    note: description ?? null,
    profileId: id,
    available,
    compress: isCompressModel,
  };
}

function addKeyProfile(card: ModelSource, { id, quotaVendor, quotaUnsupported }: LlmProfile): void {
  card.profileIds.push(id);
  card.quotaVendor ||= quotaVendor?.trim() || undefined;
  card.quotaUnsupported = card.quotaUnsupported !== false && quotaUnsupported === true;
}

/** A model that several backends name is listed once, with all that it can do. */
function addMediaModel(
  card: ModelSource,
  capability: ModelCapability,
  { key, label, description, available }: MediaBackendCandidate,
): void {
  const known = card.models.find(
    (model) => model.mediaKey === key || (model.profileId === undefined && model.name === label),
  );
  if (known) {
    if (!known.caps.includes(capability)) known.caps.push(capability);
    return;
  }
  card.models.push({
    key: `media:${capability}:${key}`,
    name: label,
    caps: [capability],
    note: description ?? null,
    mediaKey: key,
    available,
  });
}

function initialOf(name: string): string {
  return ([...name.trim()][0] ?? '').toUpperCase();
}
