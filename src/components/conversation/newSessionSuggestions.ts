/** Tasks that an empty conversation offers to begin with. */
import { BUILTIN_HOST_PLUGINS } from '@/sync/hostPlugins/builtinHostPlugins';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { t } from '@/text';

export type NewSessionSuggestion = {
  id: string;
  title: string;
  description: string;
  icon: string;
  /** The icon's colour, as #RRGGBB. */
  color: string;
  prompt: string;
  /** The host plugin that offers it. */
  pluginId?: string;
  /** It is sent as soon as it is chosen. */
  autoSubmit?: boolean;
};

export const CORE_NEW_SESSION_SUGGESTIONS: readonly NewSessionSuggestion[] = [
  {
    id: 'mail-triage',
    // These follow the language.
    get title() {
      return t('newSessionStarter.suggestionMailTitle');
    },
    get description() {
      return t('newSessionStarter.suggestionMailDescription');
    },
    icon: 'mail-outline',
    color: '#EA4335',
    get prompt() {
      return t('newSessionStarter.suggestionMailPrompt');
    },
  },
  {
    id: 'file-review',
    get title() {
      return t('newSessionStarter.suggestionFilesTitle');
    },
    get description() {
      return t('newSessionStarter.suggestionFilesDescription');
    },
    icon: 'folder-open-outline',
    color: '#F4B400',
    get prompt() {
      return t('newSessionStarter.suggestionFilesPrompt');
    },
  },
];

export function suggestionsFromHostPlugins(plugins: readonly HostPlugin[]): NewSessionSuggestion[] {
  return plugins
    .filter(({ enabled }) => enabled)
    .flatMap((plugin) =>
      plugin.recommendations.map((task) => ({
        id: `${plugin.id}:${task.id}`,
        // The app's own plugins follow the language too.
        get title() {
          return task.title;
        },
        get description() {
          return task.description;
        },
        icon: task.icon,
        color: task.color ?? plugin.color,
        prompt: task.prompt,
        pluginId: plugin.id,
      })),
    );
}

export const DEFAULT_NEW_SESSION_SUGGESTIONS: readonly NewSessionSuggestion[] = [
  ...suggestionsFromHostPlugins(BUILTIN_HOST_PLUGINS),
  ...CORE_NEW_SESSION_SUGGESTIONS,
];

/** What the user has typed stays, behind the prompt. Only the prompt of an earlier choice among those offered gives way. */
export function withChosenPrompt(prompt: string, held: string, offered: readonly string[]): string {
  const earlier = offered.find((other) => other && `${held}\n\n`.startsWith(`${other}\n\n`));
  const typed = earlier ? held.slice(earlier.length + 2) : held;
  return typed.trim() ? `${prompt}\n\n${typed}` : prompt;
}
