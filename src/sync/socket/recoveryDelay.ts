/** Decides when the app must reconnect the socket itself, and how long it waits before it does. */
import type { Socket } from 'socket.io-client';

export const SOCKET_RECOVERY_BASE_MS = 1_000;
export const SOCKET_RECOVERY_MAX_MS = 30_000;

const MAX_DOUBLINGS = 16;

/** Doubles with every attempt; the random half spreads the clients that lost the same server at once. */
export function socketRecoveryDelay(attempt: number, random = Math.random()): number {
  const doublings = Math.min(Math.max(Math.floor(attempt), 0), MAX_DOUBLINGS);
  const longest = Math.min(SOCKET_RECOVERY_MAX_MS, SOCKET_RECOVERY_BASE_MS * 2 ** doublings);
  const share = Math.min(Math.max(random, 0), 1);
  return Math.round((longest / 2) * (1 + share));
}

/**
 * The client library reconnects by itself after a lost network, but not after the server itself has refused or closed the
 * connection.
 */
export function socketGaveUp(socket: Pick<Socket, 'connected' | 'active'> | null): boolean {
  return socket === null || !(socket.connected || socket.active);
}
