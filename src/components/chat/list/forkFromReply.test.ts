import { beforeEach, expect, test, vi } from 'vitest';
import { conversationOpened } from '@/components/navigation/runConversationNav';
import { UNTITLED_CHAT_SENTINEL } from '@/sync/session/untitledChat';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { agentText } from '@/sync/transcript/items/displayMessages.fixture';
import { createReplyFork, forkTitle } from './forkFromReply';

const { Modal, machineListWorktrees, createFork, openConversation } = vi.hoisted(() => ({
  Modal: { alert: vi.fn(), show: vi.fn(), hide: vi.fn() },
  machineListWorktrees: vi.fn(),
  createFork: vi.fn(),
  openConversation: vi.fn(),
}));
vi.mock('@/modal', () => ({ Modal }));
vi.mock('@/sync/ops/sessionLifecycle', () => ({ machineListWorktrees }));
vi.mock('@/sync/ops/sessionSpawn', () => ({ machineCreateForkThreadDetailed: createFork }));
vi.mock('@/components/navigation/useOpenConversation', () => ({ openConversation }));
vi.mock('./ForkWorkdirModal', () => ({ ForkWorkdirModal: () => null }));

const REPLY = agentText('r1#0');
const markPending = vi.fn();
const fork = createReplyFork('a', markPending);

beforeEach(() => {
  vi.resetAllMocks();
  machineListWorktrees.mockResolvedValue([]);
  createFork.mockResolvedValue({ session: sessionRow({ id: 'forked' }) });
  storage.getState().applySessions([sessionRow()]);
});

test('a double click forks once, and opens the new thread', async () => {
  await Promise.all([fork(REPLY), fork(REPLY)]);
  expect(createFork.mock.calls).toEqual([['m', 'a', { title: 'done', messageId: 'r1' }]]);
  expect(storage.getState().sessions.has('forked')).toBe(true);
  expect(openConversation).toHaveBeenCalledWith('forked');
});

test('a fork is not opened under the hands of a user who has gone elsewhere', async () => {
  createFork.mockImplementation(async () => {
    conversationOpened.emit();
    return { session: sessionRow({ id: 'forked' }) };
  });
  await fork(REPLY);
  expect(openConversation).not.toHaveBeenCalled();
});

test('with worktrees nothing is pending until one is chosen', async () => {
  machineListWorktrees.mockResolvedValue([{ path: '/work-2' }]);
  await fork(REPLY);
  expect(markPending).not.toHaveBeenCalled();
  Modal.show.mock.lastCall?.[0].props.onChoose('/work-2');
  await vi.waitFor(() => expect(markPending.mock.calls).toEqual([['r1#0'], [null]]));
  expect(createFork.mock.lastCall?.[2]).toMatchObject({ workdir: '/work-2' });
});

test.each([
  [' disk full ', 'No fork thread was created.\ndisk full'],
  ['  ', 'No fork thread was created.'],
])('a fork that fails with %j shows an alert, and opens nothing', async (error, message) => {
  createFork.mockResolvedValue({ session: null, error });
  await fork(REPLY);
  expect(Modal.alert.mock.calls).toEqual([['Fork Failed', message]]);
  expect(openConversation).not.toHaveBeenCalled();
});

test.each([
  [' Refactor ', 'ignored', 'Refactor · fork'],
  [UNTITLED_CHAT_SENTINEL, ' two\n words ', 'two words'],
  [undefined, `${'x'.repeat(47)}🌿 and more`, `${'x'.repeat(47)}🌿...`],
  ['', ' ', 'Fork'],
])('a fork of %j at %j is called %j', (name, text, title) => {
  expect(forkTitle(name, { text })).toBe(title);
});
