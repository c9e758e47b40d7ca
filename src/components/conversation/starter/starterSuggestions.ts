/** Creates the suggestions of an empty conversation from a machine's host plugins. */
import type { ComposerAction } from '@/components/composer/agentInputTypes';
import {
  type HostPlugin,
  hostPluginIsUnsupported,
  type MachineRecommendation,
  type PluginRecommendation,
} from '@/sync/hostPlugins/hostPlugin';
import {
  CORE_NEW_SESSION_SUGGESTIONS,
  type NewSessionSuggestion,
  suggestionsFromHostPlugins,
} from '../newSessionSuggestions';

const INBOX_COLOR = '#00B96B';

/** Suggestions of a plugin that isn't ready are only included if the plugin has no others. */
export function mergeStarterSuggestions(
  plugins: readonly HostPlugin[],
  inbox: readonly MachineRecommendation[] = [],
): NewSessionSuggestion[] {
  const usable = [...suggestionsFromPluginInbox(inbox), ...suggestionsFromHostPlugins(plugins)];
  const covered = new Set(usable.flatMap(({ pluginId }) => pluginId || []));
  const unavailable = unavailableStarterRecommendations(plugins, covered).map(
    ({ plugin, recommendation }) => ({
      id: `${plugin.id}:${recommendation.id}`,
      title: recommendation.title,
      description: recommendation.description,
      icon: recommendation.icon,
      color: recommendation.color ?? plugin.color,
      prompt: recommendation.prompt,
      pluginId: plugin.id,
    }),
  );
  return [...usable, ...unavailable, ...CORE_NEW_SESSION_SUGGESTIONS];
}

/** These suggestions are sent as soon as the user chooses them. */
export function suggestionsFromPluginInbox(items: readonly MachineRecommendation[]): NewSessionSuggestion[] {
  return items.map(({ id, pluginId, title, description, icon, color, prompt }) => ({
    id: `plugin-inbox:${pluginId || 'plugin'}:${id}`,
    title,
    description,
    icon,
    color: color || INBOX_COLOR,
    prompt,
    pluginId,
    autoSubmit: true,
  }));
}

export function unavailableStarterRecommendations(
  plugins: readonly HostPlugin[],
  coveredPluginIds: ReadonlySet<string>,
): { plugin: HostPlugin; recommendation: PluginRecommendation }[] {
  return plugins
    .filter(
      (plugin) => !plugin.enabled && !hostPluginIsUnsupported(plugin) && !coveredPluginIds.has(plugin.id),
    )
    .flatMap((plugin) =>
      plugin.recommendations
        .filter(({ starterWhenUnavailable }) => starterWhenUnavailable === true)
        .map((recommendation) => ({ plugin, recommendation })),
    );
}

/** Returns only the actions that open a URL. */
export function composerActionsFromHostPlugins(plugins: readonly HostPlugin[]): ComposerAction[] {
  return plugins
    .filter(({ enabled }) => enabled)
    .flatMap((plugin) =>
      plugin.composerActions
        .filter(({ event }) => event.type.toLowerCase() === 'openurl' && event.url.trim() !== '')
        .map(({ id, title, description, pluginId, event, icon = plugin.icon }) => ({
          id,
          title,
          description,
          event,
          pluginId: pluginId ?? plugin.id,
          icon,
        })),
    );
}
