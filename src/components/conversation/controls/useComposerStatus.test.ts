import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { INITIAL_SOCKET_CONNECTION_DETAIL } from '@/sync/socket/connectionDetail';
import { lightTheme } from '@/theme/lightTheme';
import { composerConnectionStatus } from './useComposerStatus';

const SESSION = { statusText: 'online', statusColor: 'green', statusDotColor: 'green', isPulsing: false };
const LOST = { ...INITIAL_SOCKET_CONNECTION_DETAIL, enabled: true, downSince: 1 };

test.each([
  ['connected', { status: 'connected' }, 'online'],
  ['without a connection that is wanted', { enabled: false }, 'online'],
  ['after the sign-in has ended', { authExpired: true }, 'online'],
  ['before the first connection', { downSince: null }, 'online'],
  ['on the way back', { status: 'connecting' }, 'Reconnecting…'],
  ['disconnected', { status: 'disconnected' }, 'Connection to the server lost'],
  ['after an error', { status: 'error' }, 'Connection to the server lost'],
] as const)('%s', (_when, detail, text) => {
  expect(composerConnectionStatus(SESSION, { ...LOST, ...detail }, lightTheme.colors).text).toBe(text);
});

test('the user can retry a lost connection', () => {
  const reconnect = vi.spyOn(apiSocket, 'reconnectNow').mockImplementation(() => {});
  const line = composerConnectionStatus(SESSION, LOST, lightTheme.colors);
  line.onPress?.();
  expect([line.actionLabel, reconnect.mock.calls]).toEqual(['Reconnect', [['manual']]]);
});
