/** The state of the connection to the server, and when the app shows it. */
import { elapsedSince } from '@/utils/clock';
import type { SocketStatus } from '../store/types';

export type SocketFailureKind = 'auth' | 'heartbeat' | 'server' | 'network' | 'unknown';

/** Replaced at every change, never written to. Times are epoch ms. */
export type SocketConnectionDetail = Readonly<{
  status: SocketStatus;
  /** False where no connection is wanted: nobody is signed in, no server is set, or the app closed it itself. */
  enabled: boolean;
  /** The sign-in has ended; nothing connects before the next one. */
  authExpired: boolean;
  /** The number of the current attempt to reconnect; 0 while connected. */
  attempt: number;
  nextRetryAt: number | null;
  lastError: string | null;
  lastErrorKind: SocketFailureKind | null;
  /** When the connection was lost; null while connected. */
  downSince: number | null;
}>;

export const INITIAL_SOCKET_CONNECTION_DETAIL: SocketConnectionDetail = Object.freeze({
  status: 'disconnected',
  enabled: false,
  authExpired: false,
  attempt: 0,
  nextRetryAt: null,
  lastError: null,
  lastErrorKind: null,
  downSince: null,
});

/** A connection that is back sooner causes no banner. */
export const SOCKET_BANNER_GRACE_MS = 2_500;

/** In the order in which they are tried: a "ping timeout" must not count as a network failure. */
const FAILURE_KINDS: readonly (readonly [RegExp, SocketFailureKind])[] = [
  [/auth/i, 'auth'],
  [/ping timeout|heartbeat|probe/i, 'heartbeat'],
  [/io server disconnect/i, 'server'],
  [
    /xhr poll error|websocket error|timeout|network|econn|enotfound|failed to fetch|transport (close|error)/i,
    'network',
  ],
];

export function classifySocketFailure(text: string): SocketFailureKind | null {
  if (text.trim() === '') return null;
  return FAILURE_KINDS.find(([pattern]) => pattern.test(text))?.[1] ?? 'unknown';
}

/** The record with the changes; the same record when they change nothing. */
export function changeConnectionDetail(
  detail: SocketConnectionDetail,
  changes: Partial<SocketConnectionDetail>,
): SocketConnectionDetail {
  const current = new Map<string, unknown>(Object.entries(detail));
  const isSame = Object.entries(changes).every(([field, value]) => current.get(field) === value);
  return isSame ? detail : { ...detail, ...changes };
}

export function shouldShowConnectionBanner(detail: SocketConnectionDetail, now: number): boolean {
  if (!detail.enabled) return false;
  if (detail.authExpired) return true;
  if (detail.status === 'connected' || detail.downSince === null) return false;
  return elapsedSince(detail.downSince, now) >= SOCKET_BANNER_GRACE_MS;
}
