/** The details of one connected source, with what the hub can do about it. */
import { useState } from 'react';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { resolveRecommendationPrompt } from '@/sync/hostPlugins/machinePlugins';
import { authTargetOf } from '@/sync/inbox/connectorAuthTarget';
import { refreshConnectorsFast } from '@/sync/inbox/connectorsRefresh';
import type { ConnectorInstance } from '@/sync/inbox/instanceDetailModel';
import { staticConnectPrompt } from '@/sync/inbox/staticConnectPrompt';
import { t } from '@/text';
import { askAgent, busyRow } from '../agentDraft';
import { ConnectorInstanceDetail } from '../detail/ConnectorInstanceDetail';
import { useInstanceGroup } from '../detail/useInstanceGroup';
import {
  askAgentToMount,
  mountInstanceOn,
  pauseInstance,
  resumeInstance,
  unmountInstance,
} from '../instanceActions';
import { managementOf } from '../manageConnector';
import { openConnectorAuthSheet } from './connectActions';
import type { Hub } from './useConnectorsHub';

export function HubInstanceDetail({
  hub,
  instance,
  onBack,
}: {
  hub: Hub;
  instance: ConnectorInstance;
  onBack: () => void;
}) {
  const { machineId = '', data, changes, mounting } = hub;
  const { sourceId, name, plugin, origin } = instance;
  const groups = useInstanceGroup(machineId, instance);

  const isTroubled =
    origin.state === 'reconnecting' || (origin.kind === 'subscription' && origin.state === 'unavailable');
  const askToConnect = (row: string) =>
    askAgent(hub, { row, prompt: (machine) => connectPrompt(machine, instance) });
  const authorize = () => {
    const target = {
      ...authTargetOf(plugin),
      name,
      description: instance.description,
      icon: instance.icon,
      connected: !instance.paused && !isTroubled,
    };
    openConnectorAuthSheet(machineId, target, () => askToConnect(`reauth:${sourceId}`));
  };

  const recommendation = plugin?.recommendations.find(({ id }) => id !== plugin.auth?.connectRecommendation);
  const tryIt = () =>
    askAgent(hub, {
      row: `try:${sourceId}`,
      prompt: (machine) =>
        plugin && recommendation ? resolveRecommendationPrompt(machine, plugin.id, recommendation) : '',
    });

  const management = managementOf(hub, instance, {
    templates: data.templates,
    reload: () => refreshConnectorsFast(machineId, { force: true, skipSlowBackground: true }),
    onDeleted: onBack,
  });

  const [mountingOn, setMountingOn] = useState<string>();
  const mountOn = (sessionId: string) => {
    if (!mounting.busy) setMountingOn(sessionId);
    mountInstanceOn(hub, sourceId, sessionId);
  };

  return (
    <ConnectorInstanceDetail
      machineId={machineId}
      entry={instance}
      busy={changes.isBusy(busyRow.instance(sourceId))}
      mountBusySessionId={mounting.busy ? mountingOn : undefined}
      nextPoll={instance.nextPoll}
      rejected={instance.rejected}
      onBack={onBack}
      onTryPrompt={recommendation && tryIt}
      onAuthorize={authorize}
      onPause={() => void pauseInstance(hub, instance)}
      onResume={() => resumeInstance(hub, sourceId)}
      onDiagnose={isTroubled ? () => askToConnect(`diagnose:${sourceId}`) : undefined}
      onOpenSession={(sessionId) => openConversation(sessionId, { machineId })}
      onMount={() => askAgentToMount(hub, instance)}
      onSelectMountSession={mountOn}
      onUnmount={() => void unmountInstance(hub, instance)}
      {...groups}
      {...management}
    />
  );
}

/** Asks the agent to find out what is wrong with the source, or to sign in again. */
function connectPrompt(machineId: string, { sourceId, name, origin }: ConnectorInstance) {
  if (origin.kind === 'static') return staticConnectPrompt(machineId, origin.source, origin.state);
  const id = origin.subscription.pluginId || sourceId;
  return t('inbox.connectAgentPrompt', { name, id, sourceId, skill: origin.template?.connectSkill || id });
}
