/** The properties of a conversation, and the actions that apply to it as a whole. */
import { router } from 'expo-router';
import { useUnistyles } from 'react-native-unistyles';
import { presenceWord } from '@/components/machines/machineTexts';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { rowValueStyles } from '@/components/ui/page/rowValueStyles';
import { useMachinePresence } from '@/hooks/useOutage';
import type { AgentState } from '@/sync/session/agentState';
import { conversationLifecycleActions } from '@/sync/session/lifecycleActions';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { formatOSPlatform } from '@/sync/session/sessionPresentation';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { formatPathRelativeToHome } from '@/utils/paths';
import { isVersionSupported } from '@/utils/versions';
import { SessionInfoCalls } from '../calls/SessionInfoCalls';
import { copyWithNotice, useOverviewActions } from './useOverviewActions';
import { useReachedSessionStatus } from './useReachedSessionStatus';

const UPDATE_COMMAND = 'npm install -g norvo@latest';

export type ConversationOverviewProps = {
  session: Session;
  isWobbaMain: boolean;
  /** Hides technical details. */
  compact: boolean;
  /** Called after an action that leaves the conversation, to close the panel. */
  onLeave: () => void;
};

export function ConversationOverview({ session, isWobbaMain, compact, onLeave }: ConversationOverviewProps) {
  const { colors } = useUnistyles().theme;
  const { isConnected } = useReachedSessionStatus(session);
  const isUnknown = useMachinePresence(session.metadata?.machineId) === 'unknown';
  const presence = isUnknown ? 'unknown' : isConnected ? 'online' : 'offline';
  const { archive, remove } = useOverviewActions(session.id, onLeave);
  const { id, metadata, active, agentState } = session;
  const allowed = conversationLifecycleActions({
    isWobbaMain,
    renamable: true,
    connected: isConnected,
    active,
  });
  const claudeSessionId = metadata?.claudeSessionId;
  const since = formatMoment(session.thinkingAt);

  return (
    <ItemList testID="conversation-overview">
      {isCliOutdated(metadata?.version) && (
        <ItemGroup>
          <Item
            title={t('sessionInfo.cliVersionOutdated')}
            subtitle={t('sessionInfo.updateCliInstructions')}
            icon={<RowIcon name="warning-outline" color={colors.warning} />}
            showChevron={false}
            onPress={() => void copyWithNotice(UPDATE_COMMAND, UPDATE_COMMAND, t('common.error'))}
          />
        </ItemGroup>
      )}

      <ItemGroup>
        {!compact && (
          <Item
            title={t('sessionInfo.pelluSessionId')}
            subtitle={shortSessionId(id)}
            icon={<RowIcon name="key-outline" />}
            onPress={() =>
              void copyWithNotice(
                id,
                t('sessionInfo.pelluSessionIdCopied'),
                t('sessionInfo.failedToCopySessionId'),
              )
            }
          />
        )}
        {!!claudeSessionId && (
          <Item
            title={t('sessionInfo.claudeCodeSessionId')}
            subtitle={shortSessionId(claudeSessionId)}
            icon={<RowIcon name="code-slash-outline" />}
            onPress={() =>
              void copyWithNotice(
                claudeSessionId,
                t('sessionInfo.claudeCodeSessionIdCopied'),
                t('sessionInfo.failedToCopyClaudeCodeSessionId'),
              )
            }
          />
        )}
        <Item
          title={t('sessionInfo.connectionStatus')}
          detail={presenceWord(presence)}
          detailStyle={rowValueStyles.value}
          icon={
            <RowIcon
              name="radio-outline"
              color={presence === 'online' ? colors.status.connected : colors.status.disconnected}
            />
          }
        />
        <Item
          title={t('sessionInfo.created')}
          subtitle={formatMoment(session.createdAt)}
          icon={<RowIcon name="calendar-outline" />}
        />
        <Item
          title={t('sessionInfo.lastUpdated')}
          subtitle={formatMoment(session.updatedAt)}
          icon={<RowIcon name="time-outline" />}
        />
        {!compact && (
          <Item
            title={t('sessionInfo.sequence')}
            detail={String(session.seq)}
            detailStyle={rowValueStyles.value}
            icon={<RowIcon name="layers-outline" />}
          />
        )}
      </ItemGroup>

      <SessionInfoCalls sessionId={id} machineId={metadata?.machineId} />

      {(metadata?.machineId || allowed.archive || allowed.delete) && (
        <ItemGroup title={t('sessionInfo.quickActions')}>
          {!!metadata?.machineId && (
            <Item
              title={t('sessionInfo.viewMachine')}
              subtitle={t('sessionInfo.viewMachineSubtitle')}
              icon={<RowIcon name="desktop-outline" />}
              onPress={() => {
                onLeave();
                router.push({ pathname: '/machine/[id]', params: { id: metadata.machineId ?? '' } });
              }}
              testID="overview-machine"
            />
          )}
          {allowed.archive && (
            <Item
              title={t('sessionInfo.archiveSession')}
              subtitle={t('sessionInfo.archiveSessionSubtitle')}
              icon={<RowIcon name="archive-outline" color={colors.warningCritical} />}
              onPress={archive}
              testID="overview-archive"
            />
          )}
          {allowed.delete && (
            <Item
              title={t('sessionInfo.deleteSession')}
              subtitle={t('sessionInfo.deleteSessionSubtitle')}
              icon={<RowIcon name="trash-outline" color={colors.warningCritical} />}
              onPress={remove}
              testID="overview-delete"
            />
          )}
        </ItemGroup>
      )}

      {metadata && <MetadataGroup metadata={metadata} runtimeKind={session.projection?.runtime?.kind} />}
      {agentState && <AgentStateGroup agentState={agentState} />}

      <ItemGroup title={t('sessionInfo.activity')}>
        <Item
          title={t('sessionInfo.thinking')}
          detail={session.thinking ? t('common.yes') : t('common.no')}
          detailStyle={rowValueStyles.value}
          icon={
            <RowIcon name="flash-outline" color={session.thinking ? colors.warning : colors.status.default} />
          }
        />
        {session.thinking && (
          <Item
            title={t('sessionInfo.thinkingSince')}
            subtitle={since}
            icon={<RowIcon name="hourglass-outline" />}
          />
        )}
      </ItemGroup>
    </ItemList>
  );
}

function MetadataGroup({
  metadata,
  runtimeKind,
}: {
  metadata: Metadata;
  runtimeKind: string | null | undefined;
}) {
  const { colors } = useUnistyles().theme;
  const { host, path, homeDir, version, os, hostPid, pelluHomeDir } = metadata;
  const isOutdated = isCliOutdated(version);
  return (
    <ItemGroup title={t('sessionInfo.metadata')}>
      <Item title={t('sessionInfo.host')} subtitle={host} icon={<RowIcon name="desktop-outline" />} />
      <Item
        title={t('sessionInfo.path')}
        subtitle={formatPathRelativeToHome(path, homeDir)}
        icon={<RowIcon name="folder-outline" />}
      />
      {!!version && (
        <Item
          title={t('sessionInfo.cliVersion')}
          subtitle={version}
          detail={isOutdated ? '⚠️' : undefined}
          detailStyle={rowValueStyles.value}
          icon={<RowIcon name="terminal-outline" color={isOutdated ? colors.warning : undefined} />}
        />
      )}
      {!!os && (
        <Item
          title={t('sessionInfo.operatingSystem')}
          subtitle={formatOSPlatform(os)}
          icon={<RowIcon name="server-outline" />}
        />
      )}
      <Item
        title={t('sessionInfo.aiProvider')}
        subtitle={providerName(metadata, runtimeKind)}
        icon={<RowIcon name="sparkles-outline" />}
      />
      {!!hostPid && (
        <Item
          title={t('sessionInfo.processId')}
          subtitle={String(hostPid)}
          icon={<RowIcon name="hardware-chip-outline" />}
        />
      )}
      {!!pelluHomeDir && (
        <Item
          title={t('sessionInfo.pelluHome')}
          subtitle={formatPathRelativeToHome(pelluHomeDir, homeDir)}
          icon={<RowIcon name="home-outline" />}
        />
      )}
      <Item
        title={t('sessionInfo.copyMetadata')}
        icon={<RowIcon name="copy-outline" />}
        onPress={() =>
          void copyWithNotice(
            JSON.stringify(metadata, null, 2),
            t('sessionInfo.metadataCopied'),
            t('sessionInfo.failedToCopyMetadata'),
          )
        }
      />
    </ItemGroup>
  );
}

function AgentStateGroup({ agentState }: { agentState: AgentState }) {
  const pending = Object.keys(agentState.requests ?? {}).length;
  return (
    <ItemGroup title={t('sessionInfo.agentState')}>
      <Item
        title={t('sessionInfo.controlledByUser')}
        detail={agentState.controlledByUser ? t('common.yes') : t('common.no')}
        detailStyle={rowValueStyles.value}
        icon={<RowIcon name="person-outline" />}
      />
      {pending > 0 && (
        <Item
          title={t('sessionInfo.pendingRequests')}
          detail={String(pending)}
          detailStyle={rowValueStyles.value}
          icon={<RowIcon name="list-outline" />}
        />
      )}
    </ItemGroup>
  );
}

function isCliOutdated(version: string | null | undefined): boolean {
  return !!version && !isVersionSupported(version);
}

function shortSessionId(id: string): string {
  return `${id.slice(0, 8)}...${id.slice(-8)}`;
}

function providerName({ flavor, vendor }: Metadata, runtimeKind: string | null | undefined): string {
  const provider = runtimeKind === 'norvo' ? runtimeKind : flavor || vendor || 'norvo';
  return provider === 'norvo' ? 'Norvo' : provider;
}
