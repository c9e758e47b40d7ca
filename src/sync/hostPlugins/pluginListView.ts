/** How the list of a machine's plugins is searched, filtered and grouped. */
import { t } from '@/text';
import { rememberEach } from '@/utils/remember';
import { DEVICE_CONNECTORS_AVAILABLE } from '../inbox/device/capabilities';
import { hostPluginOrigin } from './builtinHostPlugins';
import type { HostPlugin } from './hostPlugin';

export type PluginOrigin = ReturnType<typeof hostPluginOrigin>;
export type PluginOriginFilter = 'all' | PluginOrigin;

export type PluginSection = {
  /** Null for the featured plugins. */
  category: string | null;
  plugins: HostPlugin[];
};

/** The catalogue's own names of its categories, in the order in which they are shown. */
const CATEGORY = {
  models: '订阅额度',
  office: '办公协作',
  content: '内容创作',
  automation: '平台自动化',
  storage: '存储',
  memory: '记忆',
  runtime: '运行时',
  other: '其他',
} as const;

export const PLUGIN_CATEGORY_ORDER: readonly string[] = Object.values(CATEGORY);

/** Plugins write the same category in several ways. */
export const PLUGIN_CATEGORY_ALIASES: ReadonlyMap<string, string> = new Map(
  (
    [
      [CATEGORY.models, '订阅', '额度', '模型', 'models', 'model'],
      [CATEGORY.office, '办公', '协作', '即时通讯', '通讯', 'im', '人力资源', 'hr'],
      [CATEGORY.content, '内容', '创作', '发布'],
      [CATEGORY.automation, '自动化', '浏览器自动化', '浏览器', '网页自动化'],
      [CATEGORY.storage, '云盘', '网盘', '存储与同步'],
      [CATEGORY.memory, 'memory'],
      [CATEGORY.runtime, 'runtime', '基础运行时'],
    ] as const
  ).flatMap(([category, ...aliases]) => [category, ...aliases].map((alias) => [alias, category] as const)),
);

/** A category that no alias knows stays as it is. */
export function canonicalPluginCategory({ category }: HostPlugin): string {
  const written = category?.trim();
  if (!written) return CATEGORY.other;
  return PLUGIN_CATEGORY_ALIASES.get(written.toLowerCase()) ?? written;
}

export function pluginCategoryLabel(category: string): string {
  switch (category) {
    case CATEGORY.models:
      return t('i18nOther.categoryModels');
    case CATEGORY.office:
      return t('i18nOther.categoryOffice');
    case CATEGORY.content:
      return t('i18nOther.categoryContent');
    case CATEGORY.automation:
      return t('i18nOther.categoryAutomation');
    case CATEGORY.storage:
      return t('i18nOther.categoryStorage');
    case CATEGORY.memory:
      return t('i18nOther.categoryMemory');
    case CATEGORY.runtime:
      return t('i18nOther.categoryRuntime');
    case CATEGORY.other:
      return t('i18nOther.categoryOther');
    default:
      return category;
  }
}

export function pluginOriginLabel(origin: PluginOrigin): string {
  switch (origin) {
    case 'store':
      return t('skills.pluginSourceStore');
    case 'user':
      return t('skills.pluginSourceUser');
    case 'builtin':
      return t('skills.pluginSourceBuiltin');
  }
}

/** A plugin that only hands a phone's abilities to agents has nothing to show while those aren't offered. */
export function isHostPluginVisibleOnClient({ surfaces }: HostPlugin): boolean {
  const isForPhonesOnly = surfaces.length > 0 && surfaces.every((surface) => surface === 'deviceTools');
  return !isForPhonesOnly || DEVICE_CONNECTORS_AVAILABLE;
}

/** The origins that any of the plugins has. A filter is worth showing only with two or more of its items. */
export function pluginOriginFilters(plugins: readonly HostPlugin[]): PluginOriginFilter[] {
  const present = new Set(plugins.map(hostPluginOrigin));
  const origins = (['builtin', 'store', 'user'] as const).filter((origin) => present.has(origin));
  return ['all', ...origins];
}

const searchedText = rememberEach(({ name, description }: HostPlugin) => ({
  name: name.toLowerCase(),
  description: description.toLowerCase(),
}));

/** Featured plugins first, then the others by category. */
export function pluginListSections(
  plugins: readonly HostPlugin[],
  { query, origin }: { query: string; origin: PluginOriginFilter },
): PluginSection[] {
  const wanted = query.trim().toLowerCase();
  const shown = plugins.filter((plugin) => {
    if (origin !== 'all' && hostPluginOrigin(plugin) !== origin) return false;
    const { name, description } = searchedText(plugin);
    return name.includes(wanted) || description.includes(wanted);
  });

  const featured = shown.filter((plugin) => plugin.featured);
  const byCategory = new Map<string, HostPlugin[]>();
  for (const plugin of shown) {
    if (plugin.featured) continue;
    const category = canonicalPluginCategory(plugin);
    byCategory.set(category, [...(byCategory.get(category) ?? []), plugin]);
  }
  const unknown = [...byCategory.keys()].filter((category) => !PLUGIN_CATEGORY_ORDER.includes(category));
  const known = PLUGIN_CATEGORY_ORDER.filter((category) => category !== CATEGORY.other);
  const sections = [...known, ...unknown.sort(), CATEGORY.other].flatMap((category): PluginSection[] => {
    const members = byCategory.get(category);
    return members ? [{ category, plugins: members }] : [];
  });
  return featured.length > 0 ? [{ category: null, plugins: featured }, ...sections] : sections;
}
