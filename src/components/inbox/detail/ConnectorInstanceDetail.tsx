/** The details of one source of messages. Its caller does what it offers. */
import type { ColorValue } from 'react-native';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import type { ConnectorIconLook } from '@/sync/inbox/connectorEntries';
import type { InboxGroupState } from '@/sync/ops/inboxConnectors';
import { t } from '@/text';

export type ConnectorInstanceEntry = {
  sourceId: string;
  name: string;
  typeLabel?: string;
  description?: string;
  icon: ConnectorIconLook;
  statusText: string;
  statusColor: ColorValue;
  paused: boolean;
  /** Where it is mounted. */
  sessionId?: string;
  accountLabel?: string;
  connectedAtLabel?: string;
};

export type ConnectorInstanceDetailProps = {
  machineId: string | undefined;
  entry: ConnectorInstanceEntry;
  group?: InboxGroupState;
  /** A pause or resume is running. */
  busy: boolean;
  groupBusy: boolean;
  /** The persona's main thread on which it is being mounted. */
  mountBusySessionId?: string;
  nextPoll?: string;
  rejected?: string;
  onBack: () => void;
  onTryPrompt?: () => void;
  onAuthorize?: () => void;
  onPause: () => void;
  onResume: () => void;
  onDiagnose?: () => void;
  onOpenSession: (sessionId: string) => void;
  onMount: () => void;
  onSelectMountSession?: (sessionId: string, name: string) => void;
  onUnmount: () => void;
  onSetGroupAll: (all: boolean) => void;
  onRename?: () => void;
  onDelete?: () => void;
};

export function ConnectorInstanceDetail(props: ConnectorInstanceDetailProps) {
  const { entry, onBack, onRename, onDelete } = props;
  const id = entry.sourceId;
  return (
    <ItemList testID={`inbox-source-detail-${id}`}>
      <DetailBackBar title={entry.name} onBack={onBack} testID="inbox-source-detail-back" />
      <ItemGroup title={entry.typeLabel}>
        <Item title={entry.statusText} testID={`inbox-source-status-${id}`} />
        {entry.paused ? (
          <Item
            title={t('inbox.sourceActionResumeShort')}
            onPress={props.onResume}
            testID={`inbox-source-resume-${id}`}
          />
        ) : (
          <Item
            title={t('inbox.disconnect')}
            onPress={props.onPause}
            testID={`inbox-source-disconnect-${id}`}
          />
        )}
        {onRename && (
          <Item title={t('common.rename')} onPress={onRename} testID={`inbox-source-rename-${id}`} />
        )}
        {onDelete && (
          <Item
            title={t('inbox.connectorDeleteAction')}
            destructive
            onPress={onDelete}
            testID={`inbox-source-delete-${id}`}
          />
        )}
      </ItemGroup>
    </ItemList>
  );
}
