/**
 * Handles a press on a row of the hub. Most connections are made by an agent, which gets a prompt; the app itself only
 * signs in with vendors and asks for the phone's own permissions.
 */
import { router } from 'expo-router';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { Modal } from '@/modal/modalManager';
import { authTargetOf, type ConnectorAuthTarget, pluginCanAuthorize } from '@/sync/inbox/connectorAuthTarget';
import { directoryConnectPrompt } from '@/sync/inbox/connectorDirectory';
import type { ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { connectorTemplateDisplayName } from '@/sync/inbox/connectorNames';
import { refreshConnectorsFast } from '@/sync/inbox/connectorsRefresh';
import { lookOf } from '@/sync/inbox/hubEntries';
import { staticConnectPrompt } from '@/sync/inbox/staticConnectPrompt';
import { staticPluginSources, staticSourceRuntimeState } from '@/sync/inbox/staticPluginSources';
import { getCurrentLanguage } from '@/text';
import { accountPrompt, askAgent } from '../agentDraft';
import { ConnectorAuthSheet } from '../auth/ConnectorAuthSheet';
import { pressCapability } from './capabilityAction';
import { pressSubscription } from './subscriptionAction';
import type { Hub } from './useConnectorsHub';

export function pressConnectorEntry(
  hub: Hub,
  entry: ConnectorEntry,
  openInstance: (sourceId: string) => void,
) {
  const { backing } = entry;
  switch (backing.kind) {
    case 'device':
      return pressCapability(hub, backing.capability);
    case 'subscription':
      return pressSubscription(hub, backing, entry);
    case 'inbox-instance':
      return openInstance(backing.sourceId);
    case 'inbox-template':
      return connectTemplate(hub, backing);
    case 'inbox-static-plugin':
      return connectStaticSource(hub, backing.sourceId);
    case 'mcp':
      return router.push(settingsHref('mcp', { machineId: hub.machineId }));
    case 'directory':
      return connectDirectoryEntry(hub, backing.directoryId);
  }
}

export function openConnectorAuthSheet(
  machineId: string | undefined,
  target: ConnectorAuthTarget,
  onContinueWithAgent: () => void,
): void {
  const onAuthChanged = async () => {
    if (machineId) await refreshConnectorsFast(machineId, { force: true });
  };
  Modal.show({
    component: ConnectorAuthSheet,
    props: { machineId, target, onAuthChanged, onContinueWithAgent },
  });
}

function connectTemplate(hub: Hub, { pluginId, templateId }: { pluginId: string; templateId: string }) {
  const { templates, hostPlugins } = hub.data;
  const template = templates.find(
    (other) => (other.pluginId ?? '') === pluginId && other.templateId === templateId,
  );
  if (!template) return;
  const plugin = hostPlugins.find(({ id }) => id === pluginId);
  const name = connectorTemplateDisplayName(template, getCurrentLanguage());
  const connectByAgent = () =>
    askAgent(hub, {
      row: `tpl:${pluginId}:${templateId}`,
      prompt: () => accountPrompt(template),
    });
  if (!plugin || !pluginCanAuthorize(plugin)) return connectByAgent();

  const target = {
    ...authTargetOf(plugin),
    name,
    description: plugin.description || template.accountLabel || name,
    icon: lookOf(template, plugin),
  };
  openConnectorAuthSheet(hub.machineId, target, connectByAgent);
}

function connectStaticSource(hub: Hub, sourceId: string): void {
  const source = staticPluginSources(hub.data.hostPlugins).find((other) => other.sourceId === sourceId);
  if (!source) return;
  const status = hub.data.sourceStatuses.find((other) => other.source === sourceId);
  const state = staticSourceRuntimeState(source.plugin, status?.state);
  askAgent(hub, {
    row: `static:${sourceId}`,
    prompt: (machineId) => staticConnectPrompt(machineId, source, state),
  });
}

function connectDirectoryEntry(hub: Hub, directoryId: string): void {
  const entry = hub.directory?.entries.find(({ id }) => id === directoryId);
  if (!entry) return;
  askAgent(hub, {
    row: `dir:${directoryId}`,
    prompt: () => directoryConnectPrompt(entry),
  });
}
