/** The whole engine against the local platform, with its real machine and agent. */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { type LocalPlatform, startLocalPlatform } from '../../local-platform';
import { apiSocket } from './apiSocket';
import { setServerUrl } from './server/serverConfig';
import { storage } from './store/storage';
import { sync, syncCreate, syncSetLocalModeCredentials } from './sync';
import { addLiveSubscriber, removeLiveSubscriber } from './transcript/loadRules/liveSubscription';

let folder: string;
let platform: LocalPlatform;
let assertSameAccount: () => void;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'engine-'));
  platform = await startLocalPlatform({ folder, withLongConversations: true });
  setServerUrl(platform.url);
  const { email, password } = platform.account;
  const response = await fetch(`${platform.url}/v1/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email, password }),
  });
  const credentials = credentialsFromAuthResponse(AuthTokensSchema.parse(await response.json()));
  await TokenStorage.setCredentials(credentials);
  // The user has opted out of analytics on another device.
  await fetch(`${platform.url}/v1/account/settings`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${credentials.accessToken}` },
    body: JSON.stringify({ settings: JSON.stringify({ analyticsOptOut: true }), expectedVersion: 0 }),
  });
  const signedIn = syncCreate(credentials);
  assertSameAccount = apiSocket.captureIdentityGuard();
  await signedIn;
  // Without an answer of the machine's daemon its sessions can't be written to.
  await until(() => state().sessions.has('welcome') && state().daemonInfoByMachine.has(platform.machine.id));
});

afterAll(async () => {
  apiSocket.disconnect();
  await platform.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

const state = () => storage.getState();
const texts = (sessionId: string) =>
  (state().sessionMessages.get(sessionId)?.messages ?? []).flatMap((message) =>
    'text' in message ? message.text : [],
  );
const until = (check: () => unknown) => vi.waitFor(() => expect(check()).toBeTruthy(), { timeout: 10_000 });

test('a sign-in brings the profile, the machine and its sessions, and leaves the app connected', async () => {
  expect(state().profile).toMatchObject({ id: platform.account.userId, email: platform.account.email });
  // The profile's arrival must not end calls that have begun before it.
  assertSameAccount();
  await until(() => state().isDataReady);
  expect([...state().machines.keys()]).toEqual([platform.machine.id]);
  expect(state().localSettings.selectedMachineIdFilter).toBe(platform.machine.id);
  await until(() => state().socketStatus === 'connected');
});

test('an opened conversation shows its newest page, and older ones as the user goes back', async () => {
  const id = 'long-conversation';
  const rows = () => state().sessionMessages.get(id)?.messages ?? [];
  addLiveSubscriber(id);
  await until(() => state().sessionMessages.get(id)?.isLoaded);
  const [first] = rows();
  expect(await sync.loadOlderMessages(id)).toBe(true);
  expect(rows().findIndex((row) => row.id === first?.id)).toBeGreaterThan(40);
  removeLiveSubscriber(id);
});

test('an answer grows on the screen, and is whole and there once after a lost connection', async () => {
  const id = 'welcome';
  const live: string[] = [];
  const end = storage.subscribe(({ sessionLiveStream }) => {
    live.push(sessionLiveStream.get(id)?.text ?? '');
  });
  addLiveSubscriber(id);
  await until(() => state().sessionMessages.get(id)?.isLoaded);
  expect(await sync.sendMessage(id, 'essay 500')).toEqual({ accepted: true });
  await until(() => live.some((text) => text.length > 20));
  await platform.faults.cause({ drop: 'network' });
  await until(() => texts(id).length === 3);
  await until(() => !state().sessions.get(id)?.thinking);
  expect(texts(id)[1]).toBe('essay 500');
  expect(texts(id)[2]).toMatch(/^\*\*1\.\*\* .*the end of the essay\.$/s);
  expect(texts(id)).toHaveLength(3);
  end();
  removeLiveSubscriber(id);
});

test('returning to the app brings it up to date, through a new connection if one is expected', () => {
  const profile = vi.spyOn(sync.profileSync, 'invalidate');
  const machines = vi.spyOn(sync.machinesSync, 'invalidate');
  const isOnItsWay = vi.spyOn(apiSocket, 'reconnectCatchUpPending');
  isOnItsWay.mockReturnValueOnce(false);
  sync.onAppBecameActive();
  isOnItsWay.mockReturnValueOnce(true);
  sync.onAppBecameActive();
  expect(profile).toHaveBeenCalledTimes(2);
  expect(machines).toHaveBeenCalledTimes(1);
});

test('a renewed token ends nothing, and the end of the sign-in closes the connection until the next one', async () => {
  const credentials = sync.getCredentials();
  const epoch = sync.transcriptScopes.captureEpoch();
  syncSetLocalModeCredentials(credentials);
  expect(sync.transcriptScopes.ownsEpoch(epoch)).toBe(true);
  syncSetLocalModeCredentials(null);
  expect(sync.transcriptScopes.ownsEpoch(epoch)).toBe(false);
  apiSocket.connect();
  expect(apiSocket.socket).toBeNull();
  expect(sync.getCredentials()).toBe(credentials);

  syncSetLocalModeCredentials(credentials);
  await until(() => state().socketStatus === 'connected');
});

test('nothing is reported of a user who has opted out, not even their first sign-in here', () => {
  expect(platform.clientEvents).toEqual([]);
});
