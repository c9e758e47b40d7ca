/** The texts for a lost connection to the server. */
import { classifyNetworkFailure } from '@/net/networkDiagnostic';
import type { SocketConnectionDetail } from '@/sync/socket/connectionDetail';
import { t } from '@/text';

type ConnectionWords = { title: string; reason: string | null; progress: string | null; busy: boolean };

export function describeConnection(detail: SocketConnectionDetail, now: number): ConnectionWords {
  const { authExpired, status, attempt, nextRetryAt } = detail;
  if (authExpired)
    return { title: t('status.authExpiredRelogin'), reason: null, progress: null, busy: false };
  const reason = reasonOf(detail);
  if (status === 'connecting') {
    const title = attempt > 1 ? t('status.reconnectingAttempt', { attempt }) : t('status.reconnecting');
    return { title, reason, progress: null, busy: true };
  }
  const progress =
    nextRetryAt === null
      ? null
      : t('status.retryIn', { seconds: Math.max(1, Math.ceil((nextRetryAt - now) / 1000)) });
  return { title: t('status.serverConnectionLost'), reason, progress, busy: false };
}

/**
 * Says why the connection is down, to which server, and what happens next. Empty if there is nothing to add
 * to the title.
 */
export function connectionDetailLine(detail: SocketConnectionDetail, now: number, serverUrl: string): string {
  if (detail.authExpired) return '';
  const { reason, progress } = describeConnection(detail, now);
  const isProxy =
    !!detail.lastError && classifyNetworkFailure(detail.lastError, serverUrl) === 'proxy-refused';
  return [isProxy ? t('startupDiagnostic.proxyRefusedTitle') : reason, serverUrl, progress]
    .filter(Boolean)
    .join(' · ');
}

function reasonOf({ lastErrorKind, lastError }: SocketConnectionDetail): string | null {
  switch (lastErrorKind) {
    case 'auth':
      return t('status.reasonAuth');
    case 'network':
      return t('status.reasonNetwork');
    case 'heartbeat':
      return t('status.reasonHeartbeat');
    case 'server':
      return t('status.reasonServer');
    case 'unknown':
      return lastError ? t('status.reasonUnknown', { error: lastError }) : null;
    case null:
      return null;
  }
}
