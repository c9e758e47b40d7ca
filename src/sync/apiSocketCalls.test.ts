/** The socket client's calls and requests, against the local platform. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import {
  MACHINE_ID,
  SESSION_ID,
  startTestPlatform,
  type TestPlatform,
} from '../../local-platform/server/testPlatform';
import { ApiSocket } from './apiSocket';
import { setServerUrl } from './server/serverConfig';

const api = new ApiSocket();
let local: TestPlatform;

beforeAll(async () => {
  local = await startTestPlatform();
  setServerUrl(local.platform.url);
  const tokens = AuthTokensSchema.parse(await local.signIn());
  await TokenStorage.setCredentials(credentialsFromAuthResponse(tokens));
  // This starts the connection without waiting for it, so the hook can end while the socket is
  // still connecting.
  api.initialize({ endpoint: local.platform.url, token: tokens.accessToken });
});

afterAll(async () => {
  api.disconnect();
  await local.end();
});

test('operations reach the machine and its sessions, and their refusals come back', async () => {
  const params = { 'x-norvo-action-id': 'act', limit: 1 };
  // The echoed scope shows which target the call reached, and the echoed params show that every
  // key got there.
  expect(await api.machineRPC(MACHINE_ID, 'echo', params)).toEqual({ scope: MACHINE_ID, params });
  expect(await api.callTypedRpc(MACHINE_ID, 'echo', params, { omit: ['params'] })).toEqual({
    scope: MACHINE_ID,
  });
  expect(await api.sessionRPC(SESSION_ID, 'echo', params)).toEqual({ scope: SESSION_ID, params });
  await expect(api.machineRPC(MACHINE_ID, 'refuse', {})).rejects.toThrow('Not today');

  // The fault stays on the platform that both tests share, so it is lifted at the end, before the
  // next test runs.
  await local.platform.faults.cause({ machineOffline: true });
  await expect(api.machineRPC(MACHINE_ID, 'echo', {})).rejects.toMatchObject({
    code: 'machine-offline',
    lastActiveAt: expect.any(Number),
  });
  await local.platform.faults.cause({ machineOffline: false });
});

test('a request with a token that has ended gets a new one, and the connection goes on with it', async () => {
  // `updateToken` rotates the token in place only on a connected socket; on any other it reopens
  // the connection, and the check at the end would fail.
  await api.waitForSocketConnected();
  // Kept for the comparison at the end: a rotation in place leaves the same socket object, while
  // `reopen` puts a new one in its place.
  const { socket } = api;
  await local.platform.faults.cause({ expireTokens: true });
  const response = await api.request('/v1/machines');
  expect(await response.json()).toMatchObject([{ id: MACHINE_ID }]);
  await api.waitForSocketConnected();
  expect(api.socket).toBe(socket);
});
