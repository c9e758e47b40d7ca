import { openConversation } from '@/components/wobba/useOpenConversation';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal/modalManager';
import { isOwnConnector } from '@/sync/inbox/connectorInstance';
import type { SourceEntry } from '@/sync/inbox/sourceEntries';
import { staticConnectPrompt } from '@/sync/inbox/staticConnectPrompt';
import { machineInboxGroupState, machineInboxSetGroupDefault } from '@/sync/ops/inboxConnectors';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { agentPurpose, askAgent, busyRow } from '../agentDraft';
import { ConnectorInstanceDetail } from '../detail/ConnectorInstanceDetail';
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
  const { machineId = '', templates } = inbox;
  const { reload } = inbox.load;
  const { sourceId, declared } = entry;
  const groups = useKeyedLoad(
    isOwnConnector(entry) ? [machineId, sourceId] : null,
    async ([machine, source]) => {
      const state = await machineInboxGroupState(machine, source);
      // A failure leaves the state on screen that was loaded before.
      if (!state) throw new Error('The machine has not told how it treats groups.');
      return state;
    },
  );

  // Apart from the other changes, which may go on meanwhile.
  const groupChange = useAction();
  const setGroupMode = async (all: boolean) => {
    const { ok, error } = await machineInboxSetGroupDefault(machineId, sourceId, all ? 'smart' : 'mention');
    if (!ok) Modal.alert(t('inbox.groupAllFailed'), error && failureWords(error));
    await Promise.all([groups.reload(), reload()]);
  };

  const isTroubled = declared?.state === 'connecting' || declared?.state === 'reconnecting';
  const diagnose = () =>
    declared &&
    askAgent(inbox, {
      row: busyRow.instance(sourceId),
      purpose: agentPurpose(t('inbox.diagnoseTask'), entry.name),
      prompt: (machine) => staticConnectPrompt(machine, declared, declared.state),
    });

  return (
    <ConnectorInstanceDetail
      machineId={undefined}
      entry={entry}
      group={groups.data?.fullGroupSupported ? groups.data : undefined}
      busy={isSourceBusy(inbox, sourceId)}
      groupBusy={groupChange.busy}
      nextPoll={entry.nextPoll}
      rejected={entry.rejected}
      onBack={onBack}
      onPause={() => void pauseInstance(inbox, entry)}
      onResume={() => resumeInstance(inbox, sourceId)}
      onDiagnose={isTroubled ? diagnose : undefined}
      onOpenSession={(sessionId) => openConversation(sessionId)}
      onMount={() => askAgentToMount(inbox, entry)}
      onUnmount={() => void unmountInstance(inbox, entry)}
      onSetGroupAll={(all) => void groupChange.run(() => setGroupMode(all))}
      {...managementOf(inbox, entry, { templates, reload, onDeleted: onBack })}
    />
  );
}
