import { useUnistyles } from 'react-native-unistyles';
import type { ComposerStatusLine } from '@/components/composer/agentInputTypes';
import { useWaitsForUser } from '@/components/decisions/useWaitsForUser';
import { useSocketConnectionDetail } from '@/hooks/useSocketConnectionDetail';
import { apiSocket } from '@/sync/apiSocket';
import { isNearCompression } from '@/sync/session/contextUsage';
import type { SessionStatus } from '@/sync/session/useSessionStatus';
import { useSessionStatus } from '@/sync/session/useSessionStatus';
import type { SocketConnectionDetail } from '@/sync/socket/connectionDetail';
import { useSetting } from '@/sync/store/settingsHooks';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import type { ThemeColors } from '@/theme/themeTypes';

/** The state of the conversation, for the line above its composer. The compact display leaves out the context's size. */
export function useComposerStatus(session: Session, isCompact: boolean): ComposerStatusLine {
  const { theme } = useUnistyles();
  const connection = useSocketConnectionDetail();
  // The status is a new object at each render, but its fields aren't. Taken apart, they only render the line again when
  // one of them changes.
  const { statusText, statusColor, statusDotColor, isPulsing, compressionInfo } = useSessionStatus(
    useSessionWithCards(session),
  );
  const status = { statusText, statusColor, statusDotColor, isPulsing };
  const alwaysShowsContext = useSetting('alwaysShowContextSize');
  const showsContext =
    !isCompact && (alwaysShowsContext || (compressionInfo !== null && isNearCompression(compressionInfo)));
  return {
    ...composerConnectionStatus(status, connection, theme.colors),
    compressionInfo: (showsContext && compressionInfo) || undefined,
  };
}

/** The record of a session only tells that its agent works, also while a card of the agent's waits for the user. */
export function useSessionWithCards(session: Session): Session {
  const isWaiting = useWaitsForUser(session.id) && session.thinking;
  return isWaiting ? { ...session, thinkingStatus: 'requires_action' } : session;
}

/**
 * While the connection to the server is lost, the state of the conversation is unknown, and the line shows that of the
 * connection.
 */
export function composerConnectionStatus(
  session: Pick<SessionStatus, 'statusText' | 'statusColor' | 'statusDotColor' | 'isPulsing'>,
  { enabled, authExpired, status, downSince }: SocketConnectionDetail,
  { status: colors, ink }: Pick<ThemeColors, 'status' | 'ink'>,
): ComposerStatusLine {
  if (!enabled || authExpired || status === 'connected' || downSince === null) {
    return {
      text: session.statusText,
      color: session.statusColor,
      dotColor: session.statusDotColor,
      isPulsing: session.isPulsing,
    };
  }
  if (status === 'connecting') {
    return {
      text: t('status.reconnecting'),
      color: ink.status.connecting,
      dotColor: colors.connecting,
      isPulsing: true,
    };
  }
  return {
    text: t('status.serverConnectionLost'),
    color: ink.status.disconnected,
    dotColor: colors.disconnected,
    isPulsing: false,
    actionLabel: t('status.reconnect'),
    onPress: () => apiSocket.reconnectNow('manual'),
  };
}
