import { openConversation } from '@/components/navigation/useOpenConversation';
import type { SourceEntry } from '@/sync/inbox/sourceEntries';
import { staticConnectPrompt } from '@/sync/inbox/staticConnectPrompt';
import { askAgent, busyRow } from '../agentDraft';
import { ConnectorInstanceDetail } from '../detail/ConnectorInstanceDetail';
import { useInstanceGroup } from '../detail/useInstanceGroup';
import { askAgentToMount, pauseInstance, resumeInstance, unmountInstance } from '../instanceActions';
import { managementOf } from '../manageConnector';
import { isSourceBusy } from './ConnectedSources';
import type { InboxSources } from './useInboxSources';

/** The details of one connected source, with what the sources page can do about it. */
export function SourceDetail({
  inbox,
  entry,
  onBack,
}: {
  inbox: InboxSources;
  entry: SourceEntry;
  onBack: () => void;
}) {
  const { machineId, templates } = inbox;
  const reload = () => inbox.load.reload({ force: false });
  const { sourceId, declared } = entry;
  const groups = useInstanceGroup(machineId, entry);

  const isTroubled = declared?.state === 'connecting' || declared?.state === 'reconnecting';
  const diagnose = () =>
    declared &&
    askAgent(inbox, {
      row: busyRow.instance(sourceId),
      prompt: (machine) => staticConnectPrompt(machine, declared, declared.state),
    });

  return (
    <ConnectorInstanceDetail
      machineId={machineId}
      // The account, and when it was connected, are shown on the page of connectors only.
      entry={{ ...entry, accountLabel: undefined, connectedAtLabel: undefined }}
      busy={isSourceBusy(inbox, sourceId)}
      nextPoll={entry.nextPoll}
      rejected={entry.rejected}
      onBack={onBack}
      onPause={() => void pauseInstance(inbox, entry)}
      onResume={() => resumeInstance(inbox, sourceId)}
      onDiagnose={isTroubled ? diagnose : undefined}
      onOpenSession={(sessionId) => openConversation(sessionId, { machineId })}
      onMount={() => askAgentToMount(inbox, entry)}
      onUnmount={() => void unmountInstance(inbox, entry)}
      {...groups}
      {...managementOf(inbox, entry, { templates, reload, onDeleted: onBack })}
    />
  );
}
