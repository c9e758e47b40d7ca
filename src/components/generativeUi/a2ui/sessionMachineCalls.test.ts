import { expect, test, vi } from 'vitest';
import { askMachineCall } from '@/components/ui/request/askMachineCall';
import { apiSocket } from '@/sync/apiSocket';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { callSessionMcpTool } from './sessionMachineCalls';

vi.mock('@/components/ui/request/askMachineCall', () => ({ askMachineCall: vi.fn(async () => true) }));

test("what the user has allowed the agent's forms doesn't cover a call with a password", async () => {
  vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ success: true });
  const metadata = { path: '/work', host: 'desk', machineId: 'm' };
  storage.getState().applySessions([sessionRow({ id: 's', metadata })]);
  for (const holdsSecret of [false, true]) {
    const consent = { holdsSecret, onStart: () => {} };
    await callSessionMcpTool({ author: 'agent', sessionId: 's' }, 'sign-in', {}, consent);
  }
  expect(vi.mocked(askMachineCall).mock.calls.map(([, { author }]) => author)).toEqual(['agent', undefined]);
});
