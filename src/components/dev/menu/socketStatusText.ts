/** The texts for the server connection in the developer menu. */
import type { SocketState } from '@/sync/store/settingsHooks';
import { formatDay } from '@/text/formatMoment';

const JUST_NOW_MAX_SECONDS = 10;
const DAYS_UNTIL_DATE = 7;

export function socketStatusSubtitle(
  { status, lastConnectedAt, lastDisconnectedAt }: SocketState,
  now = Date.now(),
): string {
  if (status === 'connected' && lastConnectedAt) return `Connected ${formatTimeAgo(lastConnectedAt, now)}`;
  // The connection was last up at the moment when it was lost.
  if ((status === 'disconnected' || status === 'error') && lastDisconnectedAt) {
    return `Last connected ${formatTimeAgo(lastDisconnectedAt, now)}`;
  }
  return status === 'connecting' ? 'Connecting to server...' : 'No connection info';
}

/** Returns an empty string without a timestamp. */
export function formatTimeAgo(timestamp: number | null | undefined, now = Date.now()): string {
  if (!timestamp) return '';
  const seconds = Math.floor((now - timestamp) / 1000);
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (seconds < JUST_NOW_MAX_SECONDS) return 'Just now';
  if (minutes < 1) return `${seconds}s ago`;
  if (hours < 1) return `${minutes}m ago`;
  if (days < 1) return `${hours}h ago`;
  if (days < DAYS_UNTIL_DATE) return `${days}d ago`;
  return formatDay(timestamp, { now });
}
