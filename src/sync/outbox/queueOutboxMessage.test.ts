/*
 * Checks that a message whose hand-over was rejected still ends as queued when the next read of
 * the queue lists it.
 */
import { expect, test, vi } from 'vitest';
import { sessionQueueList, sessionQueueMessage } from '../ops/messageQueue';
import { composed } from './outbox.fixture';
import { pendingQueueSync } from './pendingQueueSync';
import { queueOutboxMessage } from './queueOutboxMessage';

vi.mock('../ops/messageQueue');

test('a message that the machine queued although the call failed shows as queued', async () => {
  const message = composed('hello');
  vi.mocked(sessionQueueMessage).mockRejectedValue(new Error('Target socket disconnected'));
  vi.mocked(sessionQueueList).mockResolvedValue([message]);
  await expect(queueOutboxMessage('a', message)).rejects.toThrow('Target socket disconnected');
  // The failure is noted first and the read finishes only later, so the state has to be polled.
  await vi.waitFor(() => expect(pendingQueueSync.stateOf('a', message.id)).toBe('queued'));
});
