import { expect, test } from 'vitest';
import {
  INITIAL_SOCKET_CONNECTION_DETAIL,
  type SocketConnectionDetail,
} from '@/sync/socket/connectionDetail';
import { connectionDetailLine, describeConnection } from './describeConnection';

const NOW = 100_000;
const SERVER = 'https://example.com';
const LOST = 'Connection to the server lost';

test.each<[Partial<SocketConnectionDetail>, string, string]>([
  [{ status: 'connecting', attempt: 1 }, 'Reconnecting…', SERVER],
  [{ status: 'connecting', attempt: 3, nextRetryAt: NOW + 900 }, 'Reconnecting (attempt 3)…', SERVER],
  [
    { status: 'error', lastErrorKind: 'network', nextRetryAt: NOW + 1_400 },
    LOST,
    `Network unavailable or just switched · ${SERVER} · Retrying automatically in 2s`,
  ],
  [{ nextRetryAt: NOW - 5_000 }, LOST, `${SERVER} · Retrying automatically in 1s`],
  [{ lastErrorKind: 'unknown', lastError: '' }, LOST, SERVER],
  [{ lastErrorKind: 'unknown', lastError: 'odd' }, LOST, `Connection failed: odd · ${SERVER}`],
  [
    { lastErrorKind: 'network', lastError: 'net::ERR_PROXY_CONNECTION_FAILED' },
    LOST,
    `Connection through the system proxy failed · ${SERVER}`,
  ],
  [{ authExpired: true, lastErrorKind: 'auth' }, 'Sign-in expired. Please sign in again', ''],
])('%j', (change, title, line) => {
  const detail = { ...INITIAL_SOCKET_CONNECTION_DETAIL, ...change };
  expect(describeConnection(detail, NOW).title).toBe(title);
  expect(connectionDetailLine(detail, NOW, SERVER)).toBe(line);
});
