import { apiSocket } from '@/sync/apiSocket';
import type { SessionStatus } from '@/sync/session/useSessionStatus';
import type { SocketConnectionDetail } from '@/sync/socket/connectionDetail';
import { t } from '@/text';
import type { ThemeColors } from '@/theme/themeTypes';
import type { ComposerStatusLine } from './agentInputTypes';

/** While the connection to the server is lost, nobody knows how the conversation is doing. */
export function composerConnectionStatus(
  session: Pick<SessionStatus, 'statusText' | 'statusColor' | 'statusDotColor' | 'isPulsing'>,
  { enabled, authExpired, status, downSince }: SocketConnectionDetail,
  { connecting, disconnected }: Pick<ThemeColors['status'], 'connecting' | 'disconnected'>,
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
    return { text: t('status.reconnecting'), color: connecting, dotColor: connecting, isPulsing: true };
  }
  return {
    text: t('status.serverConnectionLost'),
    color: disconnected,
    dotColor: disconnected,
    isPulsing: false,
    actionLabel: t('status.reconnect'),
    onPress: () => apiSocket.reconnectNow('manual'),
  };
}
