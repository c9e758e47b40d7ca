/*
 * Runs the refreshes of account data against a stubbed fetch or a stubbed context request and
 * checks what ends up in the store. Each test starts from the store's initial state, signed in as
 * ada and with fake timers, because an answer is applied only while the account that asked for it
 * is still current.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { TokenStorage } from '@/auth/tokenStorage';
import type { RelationshipStatus } from '../account/userProfile';
import { setServerUrl } from '../server/serverConfig';
import { storage } from '../store/storage';
import { createAccountRefresh } from './accountRefresh';
import { signedInContext, tokenOf } from './syncContext.fixture';

const state = () => storage.getState();
const profile = (id: string, status: RelationshipStatus = 'none') => ({
  id,
  firstName: id,
  lastName: null,
  avatar: null,
  username: id,
  bio: null,
  status,
});

beforeEach(async () => {
  vi.useFakeTimers();
  storage.setState(storage.getInitialState(), true);
  setServerUrl('https://one.example');
  await TokenStorage.setCredentials(credentialsOf('ada'));
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('only a user whom the server does not know is never looked up again', async () => {
  const requested: string[] = [];
  let isServerUp = false;
  vi.stubGlobal('fetch', async (url: string) => {
    const id = url.split('/').at(-1) ?? '';
    requested.push(id);
    if (id === 'gone') return Response.json({}, { status: 404 });
    return isServerUp ? Response.json({ user: profile(id) }) : Response.json({}, { status: 500 });
  });
  const { assumeUsers } = createAccountRefresh(signedInContext(async () => Response.json({})));
  const first = assumeUsers(['bob', 'gone', 'bob']);
  // Under fake timers a delay inside a lookup would never end by itself, so the timers are run
  // before the result is awaited.
  await vi.runAllTimersAsync();
  await first;
  // The 500 leaves bob out of the map, while the 404 stores null for gone. Since a stored null
  // counts as known, only bob is requested below.
  expect([...state().users]).toEqual([['gone', null]]);

  isServerUp = true;
  requested.length = 0;
  await assumeUsers(['bob', 'gone']);
  expect(requested).toEqual(['bob']);
  expect(state().users.get('bob')).toMatchObject({ username: 'bob' });
});

test('a friend who left while this device was away is removed, and one who is merely missing from the list stays', async () => {
  const users = new Map<string, object>([
    ['bob', { user: profile('bob') }],
    ['cyd', { user: profile('cyd', 'friend') }],
    ['friends', { friends: [profile('eve', 'friend')] }],
  ]);
  vi.stubGlobal('fetch', async (url: string) => {
    const answer = users.get(url.split('/').at(-1) ?? '');
    return Response.json(answer ?? {}, { status: answer ? 200 : 404 });
  });
  // None of these three is in the list, which holds only eve, so each is looked up: bob comes back
  // with status none, cyd is still a friend, and the 404 for gone keeps that row but sets its
  // status to none.
  state().applyFriends([profile('bob', 'pending'), profile('cyd', 'friend'), profile('gone', 'friend')]);
  await createAccountRefresh(signedInContext(async () => Response.json({}))).friendsSync.invalidateAndAwait();
  expect([...state().friends.values()].map(({ id, status }) => [id, status])).toEqual([
    ['bob', 'none'],
    ['cyd', 'friend'],
    ['gone', 'none'],
    ['eve', 'friend'],
  ]);
});

test('neither an unreadable profile nor that of an earlier account replaces the current one', async () => {
  const current = { ...state().profile, id: 'ada' };
  state().applyProfile(current);
  // The id is not a string, so the profile is parsed as an empty one and not applied.
  let answer: unknown = { id: 7 };
  const context = signedInContext(async (path) => {
    if (path !== '/v1/account/profile') return Response.json({});
    // The account changes while the request is under way, so even a readable profile with ada's id
    // is dropped when the answer arrives.
    if (answer === 'late') context.setCredentials(credentialsOf('eve', { accessToken: tokenOf('eve') }));
    return Response.json(answer === 'late' ? { ...current, id: 'ada', firstName: 'Ada' } : answer);
  });
  const { refreshProfile } = createAccountRefresh(context);
  await refreshProfile();
  expect(state().profile).toBe(current);
  answer = 'late';
  await refreshProfile();
  expect(state().profile).toBe(current);
});
