/** Groups skills and agents by their source, in the order in which lists show the sources. */
import { t } from '@/text';

export type SourceGroup<Item> = { source: Source; color: string; label: string; items: Item[] };

type Source =
  'workspace' | 'user' | 'installed' | 'community' | 'plugin' | 'enterprise' | 'global' | 'builtin';

const TEXTS = {
  workspace: 'agent.sourceWorkspace',
  user: 'skills.user',
  installed: 'skills.installed',
  community: 'skills.community',
  plugin: 'skills.pluginSkills',
  enterprise: 'skills.enterpriseGroup',
  global: 'agent.sourceGlobal',
  builtin: 'agent.sourceBuiltin',
} as const;

const COLORS: Record<Source, string> = {
  workspace: '#8E86FF',
  user: '#FF9F52',
  installed: '#64A8FF',
  community: '#4CCB79',
  plugin: '#8E86FF',
  enterprise: '#FF9F52',
  global: '#64A8FF',
  builtin: '#8E8E93',
};

export const SKILL_SOURCES: readonly Source[] = [
  'workspace',
  'user',
  'installed',
  'community',
  'plugin',
  'enterprise',
  'global',
  'builtin',
];
export const AGENT_SOURCES: readonly Source[] = ['workspace', 'global', 'builtin'];

/** Items without a source count as built in. Those of an unknown source are left out. */
export function sourceGroups<Item extends { source?: string }>(
  items: readonly Item[],
  sources: readonly Source[],
): SourceGroup<Item>[] {
  return sources
    .map((source) => ({
      source,
      color: COLORS[source],
      label: t(TEXTS[source]),
      items: items.filter((item) => (item.source ?? 'builtin') === source),
    }))
    .filter((group) => group.items.length > 0);
}
