/** Turns what is known of a machine into the catalogue of the connectors hub. */
import { getCurrentLanguage, t } from '@/text';
import type { HostPlugin } from '../hostPlugins/hostPlugin';
import type { ConnectorTemplate, InboxSubscription } from '../ops/inboxSources';
import { type ConnectorDirectory, directoryInputs, directoryServerName } from './connectorDirectory';
import {
  buildConnectorEntries,
  type ConnectorEntriesInput,
  type ConnectorEntry,
  type ConnectorIconLook,
} from './connectorEntries';
import { isConnectedStaticState } from './connectorLists';
import { connectorTemplateDisplayName, formatConnectorTypeLabel } from './connectorNames';
import { isSubscriptionHostPlugin, subscriptionVendorOf } from './connectorsRefresh';
import type { ConnectorsSnapshot } from './connectorsStore';
import { ALL_CAPABILITIES, DEVICE_CONNECTORS_AVAILABLE } from './device/capabilities';
import { CAPABILITY_META, capabilityCopy } from './device/capabilityRows';
import type { DeviceGrant } from './device/grants';
import { staticPluginSources, staticSourceRuntimeState } from './staticPluginSources';

export type HubData = Omit<ConnectorsSnapshot, 'savedAt'>;

export function hubEntries(
  data: HubData,
  {
    directory,
    grants,
    takesDeviceConnectors,
  }: {
    /** Missing until it is loaded. */
    directory: ConnectorDirectory | undefined;
    grants: readonly DeviceGrant[];
    /** The machine can pass a phone's abilities on to its agents. */
    takesDeviceConnectors: boolean;
  },
): ConnectorEntry[] {
  const { templates, subscriptions, hostPlugins, mcpServers, subscriptionStatuses } = data;
  const states = new Map(data.sourceStatuses.map(({ source, state }) => [source, state]));
  const mounts = new Set(data.sourceSessions.map(({ source }) => source));
  const plugins = new Map(hostPlugins.map((plugin) => [plugin.id, plugin]));
  const ownIds = new Set(subscriptions.map(({ id }) => id));
  const staticSources = staticPluginSources(hostPlugins)
    .filter(({ sourceId }) => !ownIds.has(sourceId))
    .map((source) => ({
      ...source,
      state: staticSourceRuntimeState(source.plugin, states.get(source.sourceId)),
    }));
  const mcpNames = new Set(mcpServers.map(({ name }) => name.toLowerCase()));

  return buildConnectorEntries({
    instances: [
      ...subscriptions.map((subscription) => {
        const { plugin, platform, icon } = connectorOrigin(subscription, data);
        const state = states.get(subscription.id);
        return {
          sourceId: subscription.id,
          instanceKind: 'subscription',
          name: subscription.displayName || subscription.id,
          typeLabel: connectorTypeLabel(platform),
          description: plugin?.description || platform,
          icon,
          health:
            state === 'receiving'
              ? healthOfReceiving(mounts.has(subscription.id))
              : state === 'paused'
                ? ('paused' as const)
                : ('attention' as const),
          canUse: pluginProvidesTools(plugin),
        };
      }),
      ...staticSources
        .filter(({ state }) => isConnectedStaticState(state))
        .map(({ plugin, sourceId, displayName, state }) => ({
          sourceId,
          instanceKind: 'static',
          name: displayName,
          typeLabel: connectorTypeLabel(plugin.name || displayName),
          description: plugin.description || plugin.name || displayName,
          icon: lookOf(plugin),
          health:
            state === 'listening'
              ? healthOfReceiving(mounts.has(sourceId))
              : state === 'stopped'
                ? ('paused' as const)
                : ('attention' as const),
          canUse: pluginProvidesTools(plugin),
        })),
    ],
    staticSources: staticSources
      .filter(({ state }) => !isConnectedStaticState(state))
      .map(({ plugin, sourceId, displayName, category }) => ({
        pluginId: plugin.id,
        sourceId,
        name: displayName,
        description: plugin.description || plugin.name,
        icon: lookOf(plugin),
        category,
        canUse: pluginProvidesTools(plugin),
      })),
    templates: templates.map((template) => {
      const { pluginId = '', templateId } = template;
      const plugin = plugins.get(pluginId);
      const name = connectorTemplateDisplayName(template, getCurrentLanguage());
      return {
        pluginId,
        templateId,
        name,
        description: plugin?.description || template.pluginName || templateHint(template, name),
        icon: lookOf(template, plugin),
        canUse: pluginProvidesTools(plugin),
      };
    }),
    mcp: mcpServers.map(({ id, name, enabled, status }) => ({
      serverId: id,
      name,
      typeLabel: connectorTypeLabel('MCP'),
      enabled,
      status,
    })),
    devices: DEVICE_CONNECTORS_AVAILABLE ? deviceInputs(grants) : [],
    deviceConnectorsSupported: DEVICE_CONNECTORS_AVAILABLE && takesDeviceConnectors,
    subscriptions: hostPlugins.filter(isSubscriptionHostPlugin).map((plugin) => {
      const vendor = subscriptionVendorOf(plugin);
      const { title, oauth } = plugin.subscription ?? {};
      const isConnected = subscriptionStatuses.get(vendor)?.connected === true;
      const name = title || plugin.name;
      return {
        pluginId: plugin.id,
        vendor,
        name,
        typeLabel: isConnected ? connectorTypeLabel(name) : undefined,
        description: plugin.description,
        icon: lookOf(plugin),
        category: 'productivity',
        state: isConnected ? ('connected' as const) : ('available' as const),
        recommended: true,
        oauthProvider: oauth?.provider,
        actionLabel: oauth?.label,
      };
    }),
    directory: directory ? directoryInputs(directory) : [],
    installedDirectoryIds: new Set(
      directory?.entries
        // An agent may have named it as the directory does.
        .filter((entry) =>
          [directoryServerName(entry), entry.name].some((name) => mcpNames.has(name.toLowerCase())),
        )
        .map(({ id }) => id),
    ),
  });
}

/** What a connector was made from. Either may be gone. */
export function connectorOrigin(
  { id, kind, pluginId, templateId }: InboxSubscription,
  { templates, hostPlugins }: Pick<HubData, 'templates' | 'hostPlugins'>,
): {
  template?: ConnectorTemplate;
  plugin?: HostPlugin;
  /** The name of what it was made from. */
  platform: string;
  icon: ConnectorIconLook;
} {
  const template = templates.find(
    (other) => !!pluginId && other.pluginId === pluginId && other.templateId === templateId,
  );
  const plugin = hostPlugins.find((other) => other.id === pluginId);
  const named = template && connectorTemplateDisplayName(template, getCurrentLanguage());
  return {
    template,
    plugin,
    platform: named || plugin?.name || kind || id,
    icon: lookOf(template, plugin),
  };
}

export function connectorTypeLabel(platform: string): string {
  return formatConnectorTypeLabel(platform, (params) => t('connectors.typeLabel', params));
}

export function templateHint({ identityKind }: ConnectorTemplate, platform: string): string {
  return identityKind === 'account'
    ? t('inbox.addConnectorAccountHint', { platform })
    : t('inbox.addConnectorBotHint', { platform });
}

/** Each part of the look comes from the first that has it. */
export function lookOf(...from: (ConnectorIconLook | undefined)[]): ConnectorIconLook {
  const first = (key: keyof ConnectorIconLook) => from.find((look) => look?.[key])?.[key];
  return { iconUrl: first('iconUrl'), icon: first('icon'), color: first('color') };
}

function healthOfReceiving(isMounted: boolean): 'ok' | 'unmounted' {
  return isMounted ? 'ok' : 'unmounted';
}

/** Agents can then use the plugin, and not only receive its messages. */
function pluginProvidesTools(plugin: HostPlugin | undefined): boolean {
  if (!plugin) return false;
  const { bundledSkills = [], mcpServers = [], externalCli, surfaces } = plugin;
  return (
    bundledSkills.length > 0 ||
    mcpServers.length > 0 ||
    !!externalCli?.binary ||
    surfaces.some((surface) => surface === 'prompt' || surface === 'mcp')
  );
}

function deviceInputs(grants: readonly DeviceGrant[]): ConnectorEntriesInput['devices'] {
  const typeLabel = connectorTypeLabel(t('connectors.catIphone'));
  return ALL_CAPABILITIES.map((capability) => ({
    capability,
    ...capabilityCopy(capability),
    typeLabel,
    icon: CAPABILITY_META[capability],
    grant: grants.find((grant) => grant.capability === capability),
  }));
}
