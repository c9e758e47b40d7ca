/** The small clients of the account's data, against the local platform's server. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { startTestPlatform, type TestPlatform } from '../../../local-platform/server/testPlatform';
import { setServerUrl } from '../server/serverConfig';
import { storage } from '../store/storage';
import { fetchTodos } from '../todos/todoList';
import { addTodo, deleteTodo, toggleTodo } from '../todos/todoOps';
import { fetchUiSlots, useUiSlotsStore } from '../uiSlots/uiSlotsStore';
import { fetchFeed } from './apiFeed';
import {
  findUser,
  getFriendsList,
  removeFriend,
  searchUsersByUsername,
  sendFriendRequest,
} from './apiFriends';
import { kvBulkGet, kvDelete, kvGet, kvList, kvMutate, kvSet } from './apiKv';
import { registerPushToken } from './apiPush';
import { disconnectGitHub } from './apiServices';

/**
 * One server and one account serve all tests here, so what a test leaves behind is there for the
 * next.
 */
let local: TestPlatform;

beforeAll(async () => {
  // The clients take no address or credentials as arguments, so both are set for the whole app
  // before the first test.
  local = await startTestPlatform();
  setServerUrl(local.platform.url);
  await TokenStorage.setCredentials(
    credentialsFromAuthResponse(AuthTokensSchema.parse(await local.signIn())),
  );
});

afterAll(() => local.end());

test('a value is replaced only by a writer that names its current version', async () => {
  // The slash and the space must survive the way to the server and back.
  const key = 'notes/1/a b';
  expect(await kvGet(key)).toBeNull();
  const version = await kvSet(key, 'one');
  expect(await kvGet(key)).toEqual({ key, value: 'one', version });
  // Without a version, `kvSet` can only create a key. This one exists, so the write fails and the
  // error tells the current version.
  await expect(kvSet(key, 'two')).rejects.toThrow(
    `Failed to set key "${key}": version-mismatch (current version: ${version})`,
  );
  // A wrong version isn't thrown here but returned, together with the value and version that the
  // server holds. The list below shows that nothing was written.
  expect(await kvMutate([{ key, value: 'two', version: version + 1 }])).toMatchObject({
    success: false,
    errors: [{ key, value: 'one', version }],
  });
  expect(await kvList({ prefix: 'notes/' })).toEqual({ items: [{ key, value: 'one', version }] });
  // A key that doesn't exist is left out of the values.
  expect((await kvBulkGet([key, 'none'])).values).toHaveLength(1);
  await kvDelete(key, version);
  expect(await kvList({ prefix: 'notes/' })).toEqual({ items: [] });
});

test('friends are found, asked, accepted and removed', async () => {
  // Asks the server anew at each call, so it shows what was really stored.
  const standings = async () =>
    Object.fromEntries((await getFriendsList()).map(({ firstName, status }) => [firstName, status]));
  expect(await standings()).toEqual({ 'Robin Field': 'pending', 'Noor Vale': 'friend' });

  const [robin] = await searchUsersByUsername('robin');
  const [noor] = await searchUsersByUsername('noor');
  // Robin's request was pending, so asking back accepts it and makes a friend at once. Noor, once
  // removed, has no open request, so the same call only leads to `requested`.
  expect(await sendFriendRequest(robin?.id ?? '')).toMatchObject({ status: 'friend' });
  expect(await removeFriend(noor?.id ?? '')).toMatchObject({ status: 'none' });
  expect(await sendFriendRequest(noor?.id ?? '')).toMatchObject({ status: 'requested' });
  expect(await findUser(noor?.id ?? '')).toMatchObject({ status: 'requested' });
  expect(await standings()).toEqual({ 'Robin Field': 'friend', 'Noor Vale': 'requested' });

  expect(await findUser('nobody')).toBeNull();
  // Both need a GitHub account.
  await disconnectGitHub();
  // For want of a GitHub account the request gives null, whereas a second disconnection is an
  // error.
  expect(await sendFriendRequest(noor?.id ?? '')).toBeNull();
  await expect(disconnectGitHub()).rejects.toThrow('It is not connected');
});

test('the account has no feed items, and a device can be registered for notifications', async () => {
  expect(await fetchFeed({ limit: 100 })).toEqual({ items: [], hasMore: false });
  await registerPushToken('device');
});

test('the definitions of interface entries are read from their keys', async () => {
  // The title has letters outside ASCII, so it comes back intact only if the base64 is decoded as
  // UTF-8.
  const manifest = { schemaVersion: 1, slug: 'mine', title: 'Grüße' };
  const pack = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64');
  await kvSet('uiplug/v1/mine/manifest', pack(manifest));
  await kvSet('uiplug/v1/mine/page/first', pack({ html: '<p>', other: 1 }));
  // An entry with a schema version that the app can't read isn't dropped: it stays in the state
  // without a manifest and is marked as needing an update.
  await kvSet('uiplug/v1/later/manifest', pack({ schemaVersion: 2 }));
  await fetchUiSlots();
  const { state, apply } = useUiSlotsStore.getState();
  expect(state.get('mine')).toMatchObject({ manifest, pages: new Map([['first', { html: '<p>' }]]) });
  expect(state.get('later')).toMatchObject({ manifest: null, needsUpdate: true });

  // The removal has version 5, so the manifest of version 4 that comes after it is out of date and
  // must not bring the entry's manifest back.
  apply([{ key: 'uiplug/v1/mine/manifest', value: null, version: 5 }]);
  apply([{ key: 'uiplug/v1/mine/manifest', value: pack(manifest), version: 4 }]);
  expect(useUiSlotsStore.getState().state.get('mine')?.manifest).toBeNull();
});

test('todos are kept on the server in their order', async () => {
  await fetchTodos();
  // The three are added at once, and then two are changed at once, so overlapping writes must
  // neither lose a change nor mix up the order.
  const [first, second, third] = await Promise.all(['one', 'two', 'three'].map(addTodo));
  await Promise.all([toggleTodo(first ?? ''), deleteTodo(second ?? '')]);
  const before = storage.getState().todoState;
  await fetchTodos();
  const { todos, undoneOrder, doneOrder } = storage.getState().todoState ?? expect.fail('no list');
  expect([undoneOrder.at(-1), doneOrder[0]]).toEqual([third, first]);
  expect(todos).toEqual(before?.todos);
  expect(todos.get(third ?? '')?.title).toBe('three');
});
