/*
 * Pushes server updates into a live engine that is made anew before each test, then checks what
 * the store holds and which sync calls were recorded. The update helper supplies the envelope, and
 * takeCalls hands over the recorded calls and starts a new list, so a test empties it first where
 * its setup may have left some. The tables vary one kind of update at a time: what was stored
 * before, what arrives, and what must remain. Where a handler waits for profiles, the test holds
 * that request open and changes the account or the users in between.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { FeedBody } from '../account/feedItem';
import type { UserProfile } from '../account/userProfile';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { Machine } from '../store/types';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { useUiSlotsStore } from '../uiSlots/uiSlotsStore';
import { installFeaturePorts } from './featurePorts';
import { liveEngine } from './liveEngine.fixture';

/**
 * A variable and not a constant, because closures in the tables below, such as the one that signs
 * in as another, run inside a test and must reach that test's engine.
 */
let engine: ReturnType<typeof liveEngine>;

beforeEach(() => {
  engine = liveEngine();
});

/**
 * The 9 and 100 expected further down come from here: seq becomes a machine's seq, and createdAt
 * becomes its updatedAt or a profile's timestamp.
 */
const update = (body: object) => engine.push('update', { id: 'u', seq: 9, createdAt: 100, body });
/**
 * A null record becomes the text 'null', which is a readable value and not the same as a missing
 * one.
 */
const text = (version: number, record: unknown) => ({ version, value: JSON.stringify(record) });

test('a session keeps its records where this version can’t read the new ones', async () => {
  const metadata = { path: '/work', host: 'desk', machineId: 'm' };
  const agentState = { requests: { r: { tool: 'Bash' } } };
  const current = { metadata, metadataVersion: 3, agentState, agentStateVersion: 4 };
  engine.addSessions([sessionRow(current)]);
  const session = () => storage.getState().sessions.get('a');

  // Both versions are newer than the stored 3 and 4, but the path is an object and the requests
  // are a list, so neither record can be read.
  await update({
    t: 'update-session',
    id: 'a',
    metadata: text(5, { ...metadata, path: { drive: 'C' } }),
    agentState: text(5, { requests: [] }),
  });
  // The old version numbers must stay as well. Had they moved to 5 along with unreadable content,
  // the session would claim a state that it doesn't hold.
  expect(session()).toMatchObject(current);
  const renamed = { ...metadata, name: 'Renamed' };
  // The same version 5 is accepted now that its content is readable, and the agent state, which
  // this update leaves out, stays at version 4.
  await update({ t: 'update-session', id: 'a', metadata: text(5, renamed) });
  expect(session()).toMatchObject({ ...current, metadata: renamed, metadataVersion: 5 });
});

const computer = {
  host: 'desk',
  platform: 'linux',
  pelluCliVersion: '1',
  pelluHomeDir: '/h/.p',
  homeDir: '/h',
};
/**
 * Both records are at version 3, so in the table below version 4 counts as newer and version 2 as
 * overtaken.
 */
const offline: Machine = {
  id: 'm',
  seq: 1,
  createdAt: 1,
  updatedAt: 1,
  active: false,
  activeAt: 2,
  metadata: computer,
  metadataVersion: 3,
  hostState: { jobs: 1 },
  hostStateVersion: 3,
};

// The columns are the case's name, the machine stored beforehand, the fields that the update adds,
// and the fields expected afterwards. Fields that a row doesn't list aren't checked, since
// toMatchObject compares a subset.
test.each<[string, Machine | null, object, Partial<Machine>]>([
  [
    'one that is not known',
    null,
    {},
    { active: true, activeAt: 100, createdAt: 100, metadata: null, metadataVersion: 0, hostState: null },
  ],
  [
    'the new name of one that is away',
    offline,
    { metadata: text(4, { ...computer, displayName: 'Desk' }) },
    {
      ...offline,
      seq: 9,
      updatedAt: 100,
      metadata: { ...computer, displayName: 'Desk' },
      metadataVersion: 4,
    },
  ],
  ['one that comes back', offline, { active: true, activeAt: 90 }, { active: true, activeAt: 90 }],
  [
    'records that this version can’t read',
    offline,
    { metadata: text(4, { host: 1 }), hostState: { version: 4, value: '{' } },
    { metadata: computer, metadataVersion: 3, hostState: { jobs: 1 }, hostStateVersion: 3 },
  ],
  [
    'records that newer ones have overtaken',
    offline,
    { metadata: text(2, { ...computer, displayName: 'Old' }), hostState: text(2, { jobs: 9 }) },
    { metadata: computer, metadataVersion: 3, hostState: { jobs: 1 }, hostStateVersion: 3 },
  ],
  [
    'a host state that says nothing',
    offline,
    { hostState: text(4, null) },
    { hostState: null, hostStateVersion: 4 },
  ],
])('a machine’s update: %s', async (_name, current, change, expected) => {
  if (current) storage.getState().applyMachines([current]);
  await update({ t: 'update-machine', machineId: 'm', ...change });
  expect(storage.getState().machines.get('m')).toMatchObject(expected);
});

test('the sessions of a computer that comes back are read again, whichever notice comes first', async () => {
  storage.getState().applyMachines([offline]);
  engine.takeCalls();
  // The first update turns the stored machine from inactive to active. The second finds it active
  // already, so it must not ask for the sessions again.
  for (const activeAt of [90, 91])
    await update({ t: 'update-machine', machineId: 'm', active: true, activeAt });
  expect(engine.takeCalls()).toEqual(['sessionsSync']);
});

test('a deletion may arrive twice, and before or after other updates of the session', async () => {
  const clearGitStatus = vi.fn();
  installFeaturePorts({ clearGitStatus });
  engine.addSessions([sessionRow()]);
  // Opens the transcript first, so that the deletion has a running viewport to close.
  await engine.sync.transcriptSyncRunner.dispatch('a', { kind: 'open-viewport' });
  // The second 'a' and the unknown id find no session in the store, and must pass without an
  // error.
  for (const sid of ['a', 'a', 'never-seen']) await update({ t: 'delete-session', sid });
  expect(storage.getState().sessions.size).toBe(0);
  expect(engine.sync.transcriptSyncRunner.state('a').phase).toBe('closed');
  // Flattening joins the argument lists into one list of ids: the Git status is cleared for all
  // three notices, whether or not the session was there.
  expect(clearGitStatus.mock.calls.flat()).toEqual(['a', 'a', 'never-seen']);
  engine.takeCalls();

  // An update that comes after the deletion must not bring the session back from its own fields.
  // It asks for the session lists instead.
  await update({ t: 'update-session', id: 'a', metadata: text(9, {}) });
  expect(storage.getState().sessions.size).toBe(0);
  expect(engine.takeCalls()).toEqual(['sessionsSync']);
});

// Settings are applied when their value parses to an object. A missing value, broken JSON, a list
// and null settings all lead to no call, while the profile fields of the same update still count.
test.each([
  [{ settings: text(4, { schemaVersion: 2 }) }, ['applyPushedSettings 4']],
  [{ settings: { version: 4 } }, []],
  [{ settings: { version: 4, value: '{' } }, []],
  [{ settings: { version: 4, value: '[]' } }, []],
  [{ settings: null }, []],
])('an account’s update with %j', async (change, calls) => {
  const { profile, applyProfile } = storage.getState();
  applyProfile({ ...profile, id: 'ada', firstName: 'Ada', lastName: 'Byron' });
  // The update sends firstName as null and no lastName at all: null erases 'Ada', whereas the
  // absent field leaves 'Byron'.
  await update({ t: 'update-account', id: 'ada', firstName: null, ...change });
  expect(storage.getState().profile).toMatchObject({ firstName: null, lastName: 'Byron', timestamp: 100 });
  expect(engine.takeCalls()).toEqual(calls);
});

const friend: UserProfile = {
  id: 'eve',
  firstName: 'Eve',
  lastName: null,
  avatar: null,
  username: 'eve',
  bio: null,
  status: 'pending',
};

// The function in a row runs while the request for profiles is still open. The number says whether
// the item ends up in the feed.
test.each<[string, FeedBody, () => void, number]>([
  ['a text', { kind: 'text', text: 'Hello' }, () => {}, 1],
  [
    'a friend whose profile comes',
    { kind: 'friend_request', uid: 'eve' },
    () => storage.getState().applyUsers(new Map([['eve', friend]])),
    1,
  ],
  [
    'a friend whom the server doesn’t know',
    { kind: 'friend_request', uid: 'eve' },
    () => storage.getState().applyUsers(new Map([['eve', null]])),
    0,
  ],
  [
    'a friend of the account that has signed out meanwhile',
    { kind: 'friend_accepted', uid: 'eve' },
    () => {
      // Eve's profile is stored here as well, so the change of account alone can keep the item
      // out.
      engine.signInAsAnother();
      storage.getState().applyUsers(new Map([['eve', friend]]));
    },
    0,
  ],
])('the feed takes in %s', async (_name, body, meanwhile, items) => {
  const profiles = requestsByHand<[readonly string[]], void>();
  engine.sync.assumeUsers = profiles.ask;
  // The push returns although the handler may still be waiting for the profiles, which leaves room
  // for what happens meanwhile.
  await update({ t: 'new-feed-post', id: 'f', body, cursor: '0-12', createdAt: 1, repeatKey: null });
  meanwhile();
  // A text asks for no profile, so there is nothing to answer in that row.
  for (const { answer } of profiles.waiting) answer();
  await settled();
  // The counter is taken from the cursor: '0-12' gives 12.
  expect(storage.getState().feedItems.map(({ counter }) => counter)).toEqual(items ? [12] : []);
});

test('changes of todos and of interface slots go each to their own, and todos that can’t be changed are read anew', async () => {
  const apply = vi.fn();
  useUiSlotsStore.setState({ apply });
  // The third key has neither prefix and must reach neither side.
  const changes = ['todo.index', 'uiplug/v1/x', 'else'].map((key) => ({ key, value: null, version: 1 }));
  await update({ t: 'kv-batch-update', changes });
  expect(apply).toHaveBeenCalledExactlyOnceWith([changes[1]]);
  expect(engine.takeCalls()).toEqual(['applyTodoSocketUpdates todo.index']);

  engine.sync.applyTodoSocketUpdates = () => Promise.reject(new Error('unreadable'));
  await update({ t: 'kv-batch-update', changes });
  expect(engine.takeCalls()).toEqual(['todosSync']);
});
