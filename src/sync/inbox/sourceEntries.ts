/** The sources of a machine as the sources page lists them: what is connected, and what can be. */
import { getCurrentLanguage, t } from '@/text';
import type { HostPlugin } from '../hostPlugins/hostPlugin';
import type { PluginAuthStatus } from '../hostPlugins/machinePlugins';
import type { ConnectorTemplate } from '../ops/inboxSources';
import { isConnectedStaticState, matchesConnectorQuery } from './connectorLists';
import { compareConnectorTemplates, connectorTemplateDisplayName } from './connectorNames';
import { connectorOrigin } from './hubEntries';
import { type ConnectorInstance, instanceDetailModel, type SourcesData } from './instanceDetailModel';
import {
  expandStaticPluginSources,
  isPluginInstalled,
  type StaticPluginSource,
  type StaticSourceRuntimeState,
  staticPluginSources,
  staticSourceRuntimeState,
} from './staticPluginSources';

/** "checking" until the machine has reported whether its plugin is signed in. */
export type StaticSourceState = StaticSourceRuntimeState | 'connecting' | 'checking';

export type SourceEntry = ConnectorInstance & {
  /** Where its messages come from. */
  platform: string;
  /** Set on a source that a plugin declares by itself. */
  declared?: DeclaredSource;
};

type DeclaredSource = StaticPluginSource & { state: StaticSourceState };

export type MachineSources = {
  connected: readonly SourceEntry[];
  /** Each can be connected as often as there are accounts. */
  templates: readonly ConnectorTemplate[];
  /** Declared by plugins, and not connected yet. */
  declared: readonly DeclaredSource[];
};

/** Whether a plugin is signed in, by its id. Missing until the machine has answered. */
export type PluginSignIns = ReadonlyMap<string, PluginAuthStatus>;

export function machineSources(data: SourcesData, signIns: PluginSignIns, now = Date.now()): MachineSources {
  const { subscriptions, templates, sourceStatuses, hostPlugins } = data;
  const language = getCurrentLanguage();
  const states = new Map(sourceStatuses.map(({ source, state }) => [source, state]));
  const ownIds = new Set(subscriptions.map(({ id }) => id));
  const declared = staticPluginSources(hostPlugins)
    .filter(({ sourceId }) => !ownIds.has(sourceId))
    .map((source): DeclaredSource => {
      const { plugin, sourceId } = source;
      return { ...source, state: staticSourceState(plugin, states.get(sourceId), signIns.get(plugin.id)) };
    });
  const entryOf = (sourceId: string, platform: string, source?: DeclaredSource): SourceEntry[] => {
    const instance = instanceDetailModel(sourceId, data, now);
    return instance ? [{ ...instance, platform, declared: source }] : [];
  };
  return {
    connected: [
      ...subscriptions.flatMap((subscription) =>
        entryOf(subscription.id, connectorOrigin(subscription, data).platform),
      ),
      ...declared
        .filter(({ state }) => isConnectedStaticState(state))
        .flatMap((source) => entryOf(source.sourceId, source.plugin.name, source))
        .map((entry) =>
          entry.unmounted === true
            ? { ...entry, statusText: t('inbox.sourceStatusAwaitingFirstMessage') }
            : entry,
        ),
    ],
    templates: [...templates].sort((a, b) => compareConnectorTemplates(a, b, language)),
    declared: declared.filter(({ state }) => !isConnectedStaticState(state)),
  };
}

export type FoundSources = MachineSources & {
  /** Whether the search also finds the offer to connect something that is in no list. */
  hasCustom: boolean;
};

/** Searches all lists at once. Blanks find everything. */
export function findSources({ connected, templates, declared }: MachineSources, query: string): FoundSources {
  const finds = (...fields: unknown[]) => matchesConnectorQuery(query, ...fields);
  const language = getCurrentLanguage();
  return {
    connected: connected.filter(({ name, platform, sourceId }) => finds(name, platform, sourceId)),
    templates: templates.filter((template) =>
      finds(connectorTemplateDisplayName(template, language), template.pluginName, template.templateId),
    ),
    declared: declared.filter(({ displayName, plugin }) => finds(displayName, plugin.name)),
    hasCustom: finds(t('inbox.addCustomOption'), t('inbox.addCustomOptionHint')),
  };
}

/** An enabled source counts as connecting when nothing can check whether its plugin is signed in. */
function staticSourceState(
  plugin: HostPlugin,
  state: string | undefined,
  signIn: PluginAuthStatus | undefined,
): StaticSourceState {
  const known = staticSourceRuntimeState(plugin, state);
  if (known !== 'not-connected') return known;
  if (!plugin.externalCli?.statusCommand) return 'connecting';
  if (!signIn) return 'checking';
  return signIn.status === 'connected' || signIn.authenticated ? 'connecting' : 'not-connected';
}

/** Whether the states of the plugin's sources depend on a request to the machine. */
export function asksForSignIn(plugin: HostPlugin): boolean {
  return (
    !!plugin.externalCli?.statusCommand &&
    plugin.enabled &&
    isPluginInstalled(plugin) &&
    expandStaticPluginSources(plugin).length > 0
  );
}

/** Why a declared source is not connected. */
export function unconnectedText(state: StaticSourceState): string {
  switch (state) {
    case 'not-installed':
      return t('inbox.sourceStatusNotInstalled');
    case 'not-enabled':
      return t('inbox.sourceStatusNotEnabled');
    case 'checking':
      return t('inbox.sourceStatusChecking');
    default:
      return t('inbox.sourceStatusNotConnected');
  }
}
