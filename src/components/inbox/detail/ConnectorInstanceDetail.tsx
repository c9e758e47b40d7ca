/** The details of one source of messages. The caller runs the actions that it offers. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { PillBadge } from '@/components/ui/PillBadge';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { StatusDot } from '@/components/ui/StatusDot';
import { StatusText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal/modalManager';
import type { ConnectorIconLook } from '@/sync/inbox/connectorEntries';
import type { ConnectorInstance } from '@/sync/inbox/instanceDetailModel';
import type { InboxGroupState } from '@/sync/ops/inboxConnectors';
import { permissionModeLabel } from '@/sync/session/permissionModeTable';
import { foldPermissionMode } from '@/sync/settings/permissionModes';
import { useSession } from '@/sync/store/sessionHooks';
import { getCurrentLanguage, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ConnectorIcon } from '../ConnectorIcon';
import { detailExtraCopy } from './detailCopy';
import { MountGroup } from './MountGroup';

const HERO_ICON_SIZE = 60;

export type ConnectorInstanceEntry = {
  sourceId: string;
  name: string;
  typeLabel?: string;
  description?: string;
  icon: ConnectorIconLook;
  statusText: string;
  tone: ConnectorInstance['tone'];
  paused: boolean;
  /** The conversation in which the source is mounted. */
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
  /** Renaming and deleting are busy before their dialog opens, since they first ask the machine. */
  renaming: boolean;
  deleting: boolean;
  /** The main thread of the persona on which the source is being mounted. */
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
  const { entry, group, groupBusy, nextPoll, rejected } = props;
  const { sourceId, sessionId } = entry;
  const { onBack, onTryPrompt, onAuthorize, onDiagnose, onSetGroupAll, onRename, onDelete } = props;
  const copy = detailExtraCopy(getCurrentLanguage());
  const session = useSession(sessionId ?? '');
  const { success, warning, textSecondary } = useUnistyles().theme.colors;
  const toneColors = { good: success, warning, off: textSecondary };
  const isSmart = group?.sourceDefaultTier === 'smart';
  return (
    <ItemList testID={`inbox-source-detail-${sourceId}`}>
      <DetailBackBar onBack={onBack} testID="inbox-source-detail-back" />
      <View style={styles.hero}>
        <ConnectorIcon
          {...entry.icon}
          size={HERO_ICON_SIZE}
          testID={`inbox-source-detail-icon-${sourceId}`}
        />
        <Text accessibilityRole="header" numberOfLines={2} style={styles.name}>
          {entry.name}
        </Text>
        {!!entry.typeLabel && (
          <PillBadge label={entry.typeLabel} testID={`inbox-source-detail-type-${sourceId}`} />
        )}
        {!!entry.description && <Text style={styles.description}>{entry.description}</Text>}
        <OtherMachineName machineId={props.machineId} />
        {onTryPrompt && (
          <Button
            label={copy.tryIt}
            size="compact"
            variant="secondary"
            onPress={onTryPrompt}
            testID={`inbox-source-try-${sourceId}`}
          />
        )}
      </View>

      <ItemGroup
        title={t('inbox.detailStatusTitle')}
        footer={[nextPoll, rejected].filter(Boolean).join('\n')}
      >
        <Item
          title={t('inbox.detailReception')}
          rightElement={
            <View style={styles.status}>
              <StatusDot size={ui.space[2]} color={toneColors[entry.tone]} />
              <StatusText tone={entry.tone} numberOfLines={0} style={styles.statusText}>
                {entry.statusText}
              </StatusText>
            </View>
          }
          testID={`inbox-source-status-${sourceId}`}
        />
        {!!entry.connectedAtLabel && (
          <Item
            title={copy.connectedAt}
            detail={entry.connectedAtLabel}
            testID={`inbox-source-connected-at-${sourceId}`}
          />
        )}
        {!!entry.accountLabel && (
          <Item
            title={copy.account}
            detail={entry.accountLabel}
            detailStyle={styles.wide}
            testID={`inbox-source-account-${sourceId}`}
          />
        )}
        {onAuthorize && (
          <Item title={copy.authorize} onPress={onAuthorize} testID={`inbox-source-reauth-${sourceId}`} />
        )}
        {entry.paused ? (
          <Item
            title={t('inbox.sourceActionResume')}
            titleStyle={styles.resume}
            showChevron={false}
            loading={props.busy}
            onPress={props.onResume}
            testID={`inbox-source-resume-${sourceId}`}
          />
        ) : (
          <Item
            title={t('inbox.detailStopReceiving')}
            titleStyle={styles.stop}
            showChevron={false}
            loading={props.busy}
            onPress={props.onPause}
            testID={`inbox-source-disconnect-${sourceId}`}
          />
        )}
        {onDiagnose && (
          <Item
            title={t('inbox.sourceActionDiagnose')}
            onPress={onDiagnose}
            testID={`inbox-source-action-${sourceId}`}
          />
        )}
      </ItemGroup>

      <MountGroup {...props} session={session} />

      {group && (
        <ItemGroup title={t('inbox.detailGroupTitle')} footer={groupFooter(group)}>
          <Item
            title={t('inbox.detailGroupReceive')}
            detail={t(isSmart ? 'inbox.groupAllTitle' : 'inbox.groupAllOff')}
            detailStyle={styles.wide}
            loading={groupBusy}
            onPress={() => chooseGroupMode(isSmart, onSetGroupAll)}
            testID={`inbox-source-group-toggle-${sourceId}`}
          />
        </ItemGroup>
      )}

      {session && (
        <ItemGroup title={t('inbox.detailPermissionTitle')} footer={t('inbox.detailPermissionFooter')}>
          <Item
            title={t('inbox.detailPermissionMode')}
            detail={permissionModeLabel(
              foldPermissionMode(session.permissionMode ?? session.metadata?.permissionMode),
            )}
            testID={`inbox-source-permission-${sourceId}`}
          />
        </ItemGroup>
      )}

      {(onRename || onDelete) && (
        <ItemGroup title={t('inbox.detailManageTitle')}>
          {onRename && (
            <Item
              title={t('common.rename')}
              loading={props.renaming}
              onPress={onRename}
              testID={`inbox-source-rename-${sourceId}`}
            />
          )}
          {onDelete && (
            <Item
              title={t('inbox.connectorDeleteAction')}
              destructive
              showChevron={false}
              loading={props.deleting}
              onPress={onDelete}
              testID={`inbox-source-delete-${sourceId}`}
            />
          )}
        </ItemGroup>
      )}
    </ItemList>
  );
}

function groupFooter({ sourceDefaultTier, decisionModelReady, today }: InboxGroupState): string {
  if (sourceDefaultTier !== 'smart') return t('inbox.groupAllHint');
  return decisionModelReady ? t('inbox.groupAllToday', today) : t('inbox.groupAllNoModel');
}

/** Choosing the current mode changes nothing. */
function chooseGroupMode(isSmart: boolean, onSetGroupAll: (all: boolean) => void): void {
  const choose = (all: boolean) => {
    if (all !== isSmart) onSetGroupAll(all);
  };
  Modal.alert(t('inbox.detailGroupTitle'), undefined, [
    { text: t('inbox.groupAllOff'), onPress: () => choose(false) },
    { text: t('inbox.groupAllTitle'), onPress: () => choose(true) },
    { text: t('common.cancel'), style: 'cancel' },
  ]);
}

const styles = StyleSheet.create((theme) => ({
  hero: {
    alignItems: 'center',
    gap: ui.space[3],
    paddingTop: ui.space[4],
    paddingHorizontal: ui.space[6],
  },
  name: { ...ui.type.title, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  description: {
    ...ui.type.secondary,
    maxWidth: ui.content.dialog,
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
  // A long state must leave room for the title.
  status: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], maxWidth: '65%' },
  statusText: { flexShrink: 1 },
  wide: { maxWidth: '70%' },
  resume: { color: theme.colors.ink.textLink },
  stop: { color: theme.colors.ink.warningCritical },
}));
