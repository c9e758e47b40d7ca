import { beforeEach, expect, test, vi } from 'vitest';
import { sendDiskCleanupRequest } from './diskCleanupRequest';

const { machineRPC, sendMessage } = vi.hoisted(() => ({ machineRPC: vi.fn(), sendMessage: vi.fn() }));
vi.mock('@/sync/apiSocket', () => ({ apiSocket: { machineRPC } }));
vi.mock('@/sync/engine/lazySync', () => ({ loadSync: async () => ({ sync: { sendMessage } }) }));

const send = () => sendDiskCleanupRequest('machine', 'thread', { level: 'urgent', volumes: [] });
const sentCandidates = () => JSON.parse(sendMessage.mock.lastCall?.[1].split(/^```.*$/m)[1]).candidates;

beforeEach(() => {
  sendMessage.mockResolvedValue({ accepted: true });
});

test("a candidate of an unknown owner counts as the user's, and without candidates the request still goes", async () => {
  machineRPC.mockResolvedValue({ candidates: [{ id: 'a', owner: 'system', path: '/a', bytes: 1 }, 'odd'] });
  await send();
  expect(sentCandidates()).toMatchObject([{ id: 'a', owner: 'external' }]);

  machineRPC.mockRejectedValue(new Error('Machine is offline'));
  await send();
  expect(sentCandidates()).toEqual([]);
});

test('a message that no machine accepts is a failure', async () => {
  sendMessage.mockResolvedValue({ accepted: false });
  await expect(send()).rejects.toThrow('did not take the message');
});
