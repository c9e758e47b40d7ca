/** Which model each task of a machine's agents uses, which ones could do it, and what saves a choice. */
import {
  type FoundModel,
  findMedia,
  findProfile,
  type ModelCapability,
  type ModelSource,
  type ModelSourcesData,
  PROFILE_KEY,
  type SourceModel,
} from './modelSources';

/** "light" stands for small tasks, such as titles. */
export const USAGE_ROWS = ['chat', 'light', 'vision', 'image', 'video'] as const;
export type UsageRowKey = (typeof USAGE_ROWS)[number];

const ROW_CAPABILITY: Record<UsageRowKey, ModelCapability> = {
  chat: 'chat',
  light: 'chat',
  vision: 'vision',
  image: 'image',
  video: 'video',
};

/** Longer groups start closed. */
const COLLAPSE_THRESHOLD = 6;

const COMPRESS_MARK = '#compress';
const TRAILING_MARK = /#compress$/;

export type EffectiveModel = FoundModel & {
  /** The user has chosen it. */
  manual: boolean;
  /** The chat model can see images, and so no other is needed for them. */
  viaChat?: boolean;
  /** There is no light model, so that the chat model does its work. */
  viaChatFallback?: boolean;
};

/** Null when no model does the task. */
export function effectiveFor(
  data: ModelSourcesData,
  sources: readonly ModelSource[],
  row: UsageRowKey,
): EffectiveModel | null {
  switch (row) {
    case 'chat': {
      const found = data.defaultProfileValid !== false && findProfile(sources, data.defaultProfileId);
      return found ? { ...found, manual: data.defaultIsAutomatic === false } : null;
    }
    case 'light':
      return lightModel(data, sources);
    case 'vision':
    case 'image':
    case 'video':
      return mediaModel(data, sources, row);
  }
}

/** The tasks that use each model now, by the model's key. */
export function usageOf(
  data: ModelSourcesData,
  sources: readonly ModelSource[],
): ReadonlyMap<string, readonly UsageRowKey[]> {
  const usage = new Map<string, UsageRowKey[]>();
  for (const row of USAGE_ROWS) {
    const effective = effectiveFor(data, sources, row);
    if (!effective || effective.viaChatFallback) continue;
    const key = effective.model.key.replace(TRAILING_MARK, '');
    usage.set(key, [...(usage.get(key) ?? []), row]);
  }
  return usage;
}

/** The models that can do a task, by their sources. */
export function menuGroups(
  sources: readonly ModelSource[],
  row: UsageRowKey,
): { source: ModelSource; models: SourceModel[] }[] {
  const isForChat = ROW_CAPABILITY[row] === 'chat';
  return sources
    .map((source) => ({
      source,
      models: source.models.filter(
        ({ caps, profileId }) => caps.includes(ROW_CAPABILITY[row]) && (!isForChat || !!profileId),
      ),
    }))
    .filter(({ models }) => models.length > 0);
}

/** What the machine saves when the user picks the model for the task. */
export function pickValue(
  row: UsageRowKey,
  { profileId, mediaKey }: Pick<SourceModel, 'profileId' | 'mediaKey'>,
): string | null {
  if (ROW_CAPABILITY[row] === 'chat') return profileId ?? null;
  return mediaKey || (profileId ? PROFILE_KEY + profileId : null);
}

export function startsCollapsed(count: number, holdsCurrent: boolean): boolean {
  return count > COLLAPSE_THRESHOLD && !holdsCurrent;
}

/** A choice that is no longer listed counts as none. */
function lightModel(data: ModelSourcesData, sources: readonly ModelSource[]): EffectiveModel | null {
  const chosen = findProfile(sources, data.lightModel?.selected?.profileId);
  if (chosen) return { ...chosen, manual: true };

  const auto = data.lightModel?.auto;
  const found = findProfile(sources, auto?.profileId);
  if (!found) {
    const chat = effectiveFor(data, sources, 'chat');
    return chat && { ...chat, manual: false, viaChatFallback: true };
  }
  if (auto?.lane !== 'compress' || !auto.model) return { ...found, manual: false };
  const model = { ...found.model, name: auto.model, key: found.model.key + COMPRESS_MARK };
  return { ...found, model, manual: false };
}

/** A choice that is no longer listed leaves the task without a model: another one might cost money. */
function mediaModel(
  data: ModelSourcesData,
  sources: readonly ModelSource[],
  row: 'vision' | 'image' | 'video',
): EffectiveModel | null {
  const { selected, candidates = [] } = data[`${row}Backend`] ?? {};
  if (selected) {
    const chosen = findMedia(sources, selected);
    return chosen && { ...chosen, manual: true };
  }
  if (row === 'vision') {
    const chat = effectiveFor(data, sources, 'chat');
    if (chat?.model.caps.includes('vision')) return { ...chat, manual: false, viaChat: true };
  }
  // Videos are expensive: the user's own key is used for them only when the user picks it.
  const first = candidates.find(({ available, kind }) => available && !(row === 'video' && kind === 'byok'));
  const found = first && findMedia(sources, first.key);
  return found ? { ...found, manual: false } : null;
}
