/** The suggested tasks of an empty conversation. */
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
  /** The host plugin that provides the suggestion. */
  pluginId?: string;
  /** Sends the prompt as soon as the user chooses it. */
  autoSubmit?: boolean;
};

export const CORE_NEW_SESSION_SUGGESTIONS: readonly NewSessionSuggestion[] = [
  {
    id: 'mail-triage',
    // Getters, so that the texts follow the language.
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
        // Getters, since the texts of the app's own plugins follow the language, too.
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
