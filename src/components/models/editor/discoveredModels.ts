/** The models found at a provider: which of them are visible, which are ticked, and which one summarises for all. */
import { defaultGroupCompressModelId } from '@/sync/models/keyGroups';
import type { DiscoveredGroup, DiscoveredModel } from '@/sync/ops/profiles';
import { rememberEach } from '@/utils/remember';
import { toggled } from '@/utils/toggled';

export type DiscoveryNotice = 'geminiDiscovery' | 'noChatModels' | 'fetchFailed';

export type Discovery = {
  /** Whether a machine is requesting the models from the provider. */
  isRunning: boolean;
  /** The current request, whose answer counts; null if there is none. */
  awaited: object | null;
  models: readonly DiscoveredModel[];
  groups: readonly DiscoveredGroup[];
  openGroupIds: ReadonlySet<string>;
  tickedIds: ReadonlySet<string>;
  /** The ticked model that the user has chosen to summarise for the others. */
  compressChoice: string | null;
  search: string;
  notice: DiscoveryNotice | null;
  /** The machine's error message, unless there is a notice instead. */
  error: string;
};

export const NO_DISCOVERY: Discovery = {
  isRunning: false,
  awaited: null,
  models: [],
  groups: [],
  openGroupIds: new Set(),
  tickedIds: new Set(),
  compressChoice: null,
  search: '',
  notice: null,
  error: '',
};

export type DiscoveredRow =
  | { kind: 'group'; id: string; group: DiscoveredGroup; isOpen: boolean; tickedCount: number }
  | { kind: 'model'; id: string; model: DiscoveredModel };

/** Computed once for each answer, since every key that is typed searches through thousands of models. */
const searchTexts = rememberEach(
  (models: Discovery['models']) =>
    new Map(models.map((model) => [model, `${model.name} ${model.id}`.toLowerCase()])),
);

const modelsByGroup = rememberEach((models: Discovery['models']) => {
  const byGroup = new Map<string, DiscoveredModel[]>();
  for (const model of models) {
    for (const groupId of new Set(model.groups)) {
      const members = byGroup.get(groupId);
      if (members) members.push(model);
      else byGroup.set(groupId, [model]);
    }
  }
  return byGroup;
});

/** Returns all models of a group, including those that the search hides. */
export function modelsOfGroup({ models }: Discovery, groupId: string): readonly DiscoveredModel[] {
  return modelsByGroup(models).get(groupId) ?? [];
}

/** A search expands every group with a match, and hides the others. */
export function discoveredRows(discovery: Discovery): DiscoveredRow[] {
  const { models, groups, openGroupIds, tickedIds, search } = discovery;
  const wanted = search.trim().toLowerCase();
  const texts = searchTexts(models);
  const found = (among: readonly DiscoveredModel[]) =>
    wanted ? among.filter((model) => texts.get(model)?.includes(wanted)) : among;
  const rows = (among: readonly DiscoveredModel[], prefix = ''): DiscoveredRow[] =>
    among.map((model) => ({ kind: 'model', id: `${prefix}${model.id}`, model }));

  if (groups.length === 0) return rows(found(models));
  return groups.flatMap((group): DiscoveredRow[] => {
    const members = modelsOfGroup(discovery, group.id);
    const shown = found(members);
    if (wanted && shown.length === 0) return [];
    const isOpen = wanted !== '' || openGroupIds.has(group.id);
    const tickedCount = members.filter(({ id }) => tickedIds.has(id)).length;
    const header: DiscoveredRow = { kind: 'group', id: group.id, group, isOpen, tickedCount };
    return isOpen ? [header, ...rows(shown, `${group.id}\n`)] : [header];
  });
}

export function tickModels(discovery: Discovery, ids: readonly string[], isTicked: boolean): Discovery {
  const tickedIds = new Set(discovery.tickedIds);
  for (const id of ids) {
    if (isTicked) tickedIds.add(id);
    else tickedIds.delete(id);
  }
  return { ...discovery, tickedIds };
}

export function toggleGroup(discovery: Discovery, groupId: string): Discovery {
  return { ...discovery, openGroupIds: toggled(discovery.openGroupIds, groupId) };
}

/** Returns the ticked models in the provider's order. */
export function tickedModels({ models, tickedIds }: Discovery): DiscoveredModel[] {
  return models.filter(({ id }) => tickedIds.has(id));
}

/**
 * Returns the ticked model that summarises for all of them: the one chosen by the user, else the profile's
 * own, else the first.
 */
export function effectiveCompressModelId(discovery: Discovery, profileCompressId: string): string | null {
  const { tickedIds, compressChoice } = discovery;
  const preferred = [compressChoice, profileCompressId].find((id) => id && tickedIds.has(id));
  return defaultGroupCompressModelId(
    tickedModels(discovery).map(({ id }) => id),
    preferred ?? undefined,
  );
}
