/** The facts of one conversation, and what can be done to it as a whole. */
import { router } from 'expo-router';
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import type { AgentState } from '@/sync/session/agentState';
import { conversationLifecycleActions } from '@/sync/session/lifecycleActions';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { formatOSPlatform } from '@/sync/session/sessionPresentation';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { formatPathRelativeToHome } from '@/utils/paths';
import { isVersionSupported } from '@/utils/versions';
import { SessionInfoCalls } from '../calls/SessionInfoCalls';
import { copyAndTell, useOverviewActions } from './useOverviewActions';
import { useReachedSessionStatus } from './useReachedSessionStatus';

const UPDATE_COMMAND = 'npm install -g norvo@latest';
const ICON_SIZE = 22;

export type ConversationOverviewProps = {
  session: Session;
  isWobbaMain: boolean;
  /** Hides what only matters to those who look behind the conversation. */
  compact: boolean;
  /** Closes the panel, after an action that leaves the conversation. */
  onLeave?: () => void;
};

export function ConversationOverview({ session, isWobbaMain, compact, onLeave }: ConversationOverviewProps) {
  const { colors } = useUnistyles().theme;
  const { isConnected } = useReachedSessionStatus(session);
  const { archive, remove } = useOverviewActions(session.id, onLeave);
  const { id, metadata, active, agentState } = session;
  const allowed = conversationLifecycleActions({
    isWobbaMain,
    renamable: true,
    connected: isConnected,
    active,
  });
  const claudeSessionId = metadata?.claudeSessionId;
  const since = new Date(session.thinkingAt).toLocaleString();

  return (
    <ItemList testID="conversation-overview">
      {isCliOutdated(metadata?.version) && (
        <ItemGroup>
          <Item
            title={t('sessionInfo.cliVersionOutdated')}
            subtitle={t('sessionInfo.updateCliInstructions')}
            icon={<FactIcon name="warning-outline" color={colors.box.warning.text} />}
            showChevron={false}
            onPress={() => void copyAndTell(UPDATE_COMMAND, UPDATE_COMMAND, t('common.error'))}
          />
        </ItemGroup>
      )}

      <ItemGroup>
        {!compact && (
          <Item
            title={t('sessionInfo.pelluSessionId')}
            subtitle={shortSessionId(id)}
            icon={<FactIcon name="key-outline" />}
            onPress={() =>
              void copyAndTell(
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
            icon={<FactIcon name="code-slash-outline" />}
            onPress={() =>
              void copyAndTell(
                claudeSessionId,
                t('sessionInfo.claudeCodeSessionIdCopied'),
                t('sessionInfo.failedToCopyClaudeCodeSessionId'),
              )
            }
          />
        )}
        <Item
          title={t('sessionInfo.connectionStatus')}
          detail={isConnected ? t('status.online') : t('status.offline')}
          icon={
            <FactIcon
              name="radio-outline"
              color={isConnected ? colors.status.connected : colors.status.disconnected}
            />
          }
        />
        <Item
          title={t('sessionInfo.created')}
          subtitle={new Date(session.createdAt).toLocaleString()}
          icon={<FactIcon name="calendar-outline" />}
        />
        <Item
          title={t('sessionInfo.lastUpdated')}
          subtitle={new Date(session.updatedAt).toLocaleString()}
          icon={<FactIcon name="time-outline" />}
        />
        {!compact && (
          <Item
            title={t('sessionInfo.sequence')}
            detail={String(session.seq)}
            icon={<FactIcon name="layers-outline" />}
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
              icon={<FactIcon name="desktop-outline" />}
              onPress={() => {
                onLeave?.();
                router.push({ pathname: '/machine/[id]', params: { id: metadata.machineId ?? '' } });
              }}
              testID="overview-machine"
            />
          )}
          {allowed.archive && (
            <Item
              title={t('sessionInfo.archiveSession')}
              subtitle={t('sessionInfo.archiveSessionSubtitle')}
              icon={<FactIcon name="archive-outline" color={colors.warningCritical} />}
              onPress={archive}
              testID="overview-archive"
            />
          )}
          {allowed.delete && (
            <Item
              title={t('sessionInfo.deleteSession')}
              subtitle={t('sessionInfo.deleteSessionSubtitle')}
              icon={<FactIcon name="trash-outline" color={colors.warningCritical} />}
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
          icon={
            <FactIcon
              name="flash-outline"
              color={session.thinking ? colors.warning : colors.status.default}
            />
          }
        />
        {session.thinking && (
          <Item
            title={t('sessionInfo.thinkingSince')}
            subtitle={since}
            icon={<FactIcon name="hourglass-outline" />}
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
      <Item title={t('sessionInfo.host')} subtitle={host} icon={<FactIcon name="desktop-outline" />} />
      <Item
        title={t('sessionInfo.path')}
        subtitle={formatPathRelativeToHome(path, homeDir)}
        icon={<FactIcon name="folder-outline" />}
      />
      {!!version && (
        <Item
          title={t('sessionInfo.cliVersion')}
          subtitle={version}
          detail={isOutdated ? '⚠️' : undefined}
          icon={<FactIcon name="terminal-outline" color={isOutdated ? colors.box.warning.text : undefined} />}
        />
      )}
      {!!os && (
        <Item
          title={t('sessionInfo.operatingSystem')}
          subtitle={formatOSPlatform(os)}
          icon={<FactIcon name="server-outline" />}
        />
      )}
      <Item
        title={t('sessionInfo.aiProvider')}
        subtitle={providerName(metadata, runtimeKind)}
        icon={<FactIcon name="sparkles-outline" />}
      />
      {!!hostPid && (
        <Item
          title={t('sessionInfo.processId')}
          subtitle={String(hostPid)}
          icon={<FactIcon name="hardware-chip-outline" />}
        />
      )}
      {!!pelluHomeDir && (
        <Item
          title={t('sessionInfo.pelluHome')}
          subtitle={formatPathRelativeToHome(pelluHomeDir, homeDir)}
          icon={<FactIcon name="home-outline" />}
        />
      )}
      <Item
        title={t('sessionInfo.copyMetadata')}
        icon={<FactIcon name="copy-outline" />}
        onPress={() =>
          void copyAndTell(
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
        icon={<FactIcon name="person-outline" />}
      />
      {pending > 0 && (
        <Item
          title={t('sessionInfo.pendingRequests')}
          detail={String(pending)}
          icon={<FactIcon name="list-outline" />}
        />
      )}
    </ItemGroup>
  );
}

function FactIcon({ name, color }: { name: IconName; color?: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return <Icon name={name} size={ICON_SIZE} color={color ?? textSecondary} />;
}

export function isCliOutdated(version: string | null | undefined): boolean {
  return !!version && !isVersionSupported(version);
}

function shortSessionId(id: string): string {
  return `${id.slice(0, 8)}...${id.slice(-8)}`;
}

function providerName({ flavor, vendor }: Metadata, runtimeKind: string | null | undefined): string {
  const provider = runtimeKind === 'norvo' ? runtimeKind : flavor || vendor || 'norvo';
  return provider === 'norvo' ? 'Norvo' : provider;
}
