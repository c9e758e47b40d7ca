/** The commands that "/" at the start of a message offers: the composer's own actions, then the machine's skills. */
import type { IconName } from '@/components/ui/icons/Icon';
import type { Skill } from '@/sync/ops/skills';
import { t } from '@/text';
import { createFuzzyIndex } from '@/utils/fuzzySearch';

export type SlashEntry = {
  /** Unique in the list. */
  key: string;
  /** The word after the "/". */
  command: string;
  title?: string;
  readonly description?: string;
  kind: 'action' | 'skill';
  group: string;
  icon?: IconName;
  dispatch: () => void;
};

export const SLASH_GROUP_COMMANDS = 'commands';
export const SLASH_GROUP_SKILLS = 'Skills';

const MAX_ENTRIES = 40;

const ACTIONS = [
  { command: 'model', text: 'i18nFinal.switchModel', icon: 'cube-outline', action: 'onModel' },
  { command: 'reasoning', text: 'i18nFinal.setReasoning', icon: 'sparkles-outline', action: 'onReasoning' },
  { command: 'plan', text: 'i18nFinal.planMode', icon: 'list-outline', action: 'onPlan' },
  { command: 'goal', text: 'i18nFinal.goalMode', icon: 'flag-outline', action: 'onGoal' },
  { command: 'compact', text: 'i18nFinal.compactContext', icon: 'archive-outline', action: 'onCompact' },
  { command: 'mcp', text: 'i18nFinal.manageMcp', icon: 'git-network-outline', action: 'onMcp' },
  { command: 'clear', text: 'i18nFinal.clearConversation', icon: 'trash-outline', action: 'onClear' },
  { command: 'stop', text: 'i18nFinal.stopTask', icon: 'stop-circle-outline', action: 'onStop' },
] as const;

/** An action without a function has no command. */
export type SlashActions = Partial<Record<(typeof ACTIONS)[number]['action'], () => void>>;

export function buildSlashCommands({
  skills = [],
  onSkillSelect,
  actions,
}: {
  skills?: readonly Skill[];
  onSkillSelect?: (skill: Skill) => void;
  actions: SlashActions;
}): SlashEntry[] {
  const commands = ACTIONS.flatMap(({ command, text, icon, action }): SlashEntry[] => {
    const dispatch = actions[action];
    if (!dispatch) return [];
    return [
      {
        key: `action:${command}`,
        command,
        // A getter, so that the text follows the language.
        get description() {
          return t(text);
        },
        kind: 'action',
        group: SLASH_GROUP_COMMANDS,
        icon,
        dispatch,
      },
    ];
  });
  if (!onSkillSelect) return commands;
  const skillEntries = skills
    .filter(({ enabled }) => enabled)
    .map(
      (skill): SlashEntry => ({
        key: `skill:${skill.id}`,
        command: skill.id,
        title: skill.name,
        description: skill.description || undefined,
        kind: 'skill',
        group: SLASH_GROUP_SKILLS,
        icon: 'extension-puzzle-outline',
        dispatch: () => onSkillSelect(skill),
      }),
    );
  return [...commands, ...skillEntries];
}

/** Sorted by relevance, or the first entries if there is no query. */
export function searchSlashCommands(
  entries: readonly SlashEntry[],
  query: string,
  limit = MAX_ENTRIES,
): SlashEntry[] {
  if (query.trim() === '') return entries.slice(0, limit);
  return createFuzzyIndex(entries, [
    { weight: 0.5, text: ({ command }) => command },
    { weight: 0.3, text: ({ title }) => title },
    { weight: 0.2, text: ({ description }) => description },
  ]).search(query, limit);
}

export type SlashGroup = { group: string; items: { entry: SlashEntry; index: number }[] };

/** The index of an item refers to `entries`. */
export function groupSlashEntries(entries: readonly SlashEntry[]): SlashGroup[] {
  const groups = new Map<string, SlashGroup>();
  entries.forEach((entry, index) => {
    const current = groups.get(entry.group) ?? { group: entry.group, items: [] };
    current.items.push({ entry, index });
    groups.set(entry.group, current);
  });
  return [...groups.values()];
}
