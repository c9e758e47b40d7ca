import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { composeOutboxMessage } from '../submissions/outboxMessage';
import { sessionDeny, sessionSetSandboxPolicy } from './interactions';
import { sessionQueueList, sessionQueueMessage, sessionQueueRemove, toOutboxMessages } from './messageQueue';

const call = vi.spyOn(apiSocket, 'sessionRPC');
const message = composeOutboxMessage(
  { id: 'm', text: 'hi', images: [], skills: [], goalMode: false, goalBudget: null },
  1,
);

beforeEach(() => {
  call.mockReset();
});

test('a refusal is no empty queue', async () => {
  call.mockResolvedValue({ success: false, error: 'session not found' });
  for (const ask of [
    sessionQueueList('a'),
    sessionQueueMessage('a', message),
    sessionQueueRemove('a', 'm'),
  ]) {
    await expect(ask).rejects.toThrow('session not found');
  }
});

test('a message counts as dispatched only when the answer says so, and as removed unless the answer denies it', async () => {
  call.mockResolvedValueOnce({ dispatched: 'soon' }).mockResolvedValueOnce(null);
  expect(await sessionQueueMessage('a', message)).toEqual({ messages: [], dispatched: false });
  expect(await sessionQueueRemove('a', 'm')).toEqual({ messages: [], removed: true });
  expect(call.mock.lastCall?.[2]).toEqual({ id: 'm', dispatch: false });
});

test('a queue of an older machine is read as far as it goes', () => {
  const messages = [
    { id: 'm', text: 'hi', images: null, createdAt: 1, later: true },
    { text: 'no id' },
    null,
  ];
  expect(toOutboxMessages({ messages })).toEqual([{ ...message, later: true }]);
  expect(toOutboxMessages(null)).toEqual([]);
});

test('a sandbox policy that the machine refuses is not shown', async () => {
  storage.getState().applySessions([sessionRow()]);
  const policy = () => storage.getState().sessions.get('a')?.sandboxPolicy;
  call.mockResolvedValueOnce({});
  await sessionSetSandboxPolicy('a', 'unrestricted');
  expect(policy()).toBe('unrestricted');

  call.mockImplementationOnce(async () => {
    // The agent still has the looser one.
    expect(policy()).toBe('unrestricted');
    throw new Error('offline');
  });
  await expect(sessionSetSandboxPolicy('a', 'workspace_write')).rejects.toThrow('offline');
  expect(policy()).toBe('unrestricted');

  call.mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new Error('offline'));
  // A third value in the middle would be back if the second failure restored what it had replaced.
  const hasty = ['read_only', 'workspace_write'];
  await Promise.allSettled(hasty.map((wanted) => sessionSetSandboxPolicy('a', wanted)));
  expect(policy()).toBe('unrestricted');
});

test('a refusal without a reason carries none', async () => {
  call.mockResolvedValue({});
  await sessionDeny('a', 'r', undefined, undefined, 'denied', '');
  expect(Object.keys(call.mock.lastCall?.[2] ?? {})).toEqual(['id', 'approved', 'decision']);
});
