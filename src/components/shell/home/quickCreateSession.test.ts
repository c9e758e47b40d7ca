import { beforeEach, expect, test, vi } from 'vitest';
import { connectMachines, resetStores } from '@/sync/personas/personas.fixture';
import { installEnginePort } from '@/sync/store/enginePort';
import { storage } from '@/sync/store/storage';
import { quickCreateSession } from './quickCreateSession';

const { push, confirm, spawn, sendMessage } = vi.hoisted(() => ({
  push: vi.fn(),
  confirm: vi.fn(),
  spawn: vi.fn(),
  sendMessage: vi.fn(),
}));
vi.mock('expo-router', () => ({ router: { push } }));
vi.mock('@/modal', () => ({ Modal: { confirm } }));
vi.mock('@/sync/ops/sessionSpawn', () => ({ machineSpawnNewSession: spawn }));
vi.mock('@/sync/sync', () => ({ sync: { sendMessage } }));

beforeEach(() => {
  vi.resetAllMocks();
  spawn.mockResolvedValue({ sessionId: 'new' });
  sendMessage.mockResolvedValue({ accepted: true });
  resetStores();
  connectMachines();
  installEnginePort({ applySettings: storage.getState().applySettingsLocal });
});

test('the selected machine replaces an unknown one, and a goal replaces a blank prompt', async () => {
  const initialGoal = { objective: ' Tidy up ' };
  const result = await quickCreateSession({ vendor: 'norvo', machineId: 'gone', prompt: ' ', initialGoal });
  expect(result).toEqual({ ok: true, sessionId: 'new' });
  expect(spawn.mock.lastCall?.[0]).toMatchObject({ machineId: 'm', directory: '~/.norvo/chat', initialGoal });
  expect(sendMessage).toHaveBeenCalledExactlyOnceWith('new', 'Tidy up');
  expect(storage.getState().settings).toMatchObject({
    recentMachinePaths: [{ machineId: 'm', path: '~/.norvo/chat' }],
    lastUsedAgent: 'norvo',
  });
});

test('"Clean up first" opens the storage page of the full machine, not that of the chosen one', async () => {
  const worst = { label: 'Data', path: '/', freeBytes: 1_150_000_000, totalBytes: 1e12 };
  storage.getState().applyMachineSnapshot('other', { diskPressure: { level: 'critical', worst } });
  const start = () => quickCreateSession({ vendor: 'norvo', machineId: 'other' });

  confirm.mockResolvedValueOnce(false);
  expect(await start()).toEqual({ ok: false, error: 'disk-clean-first', cancelled: true });
  expect(confirm.mock.lastCall?.[1]).toContain('Only 1.2 GB left on Data.');
  expect(push).toHaveBeenCalledExactlyOnceWith('/settings/storage?machineId=other');
  expect(spawn).not.toHaveBeenCalled();

  confirm.mockResolvedValueOnce(true);
  expect(await start()).toMatchObject({ ok: true });
});

test('a conversation whose first message could not be sent is opened all the same', async () => {
  sendMessage.mockRejectedValue(new Error('Gone away'));
  const result = await quickCreateSession({ vendor: 'norvo', prompt: 'Hello' });
  expect(result).toEqual({ ok: true, sessionId: 'new' });
});

test.each([
  ['No machine available', resetStores],
  ['Session spawn failed', () => spawn.mockResolvedValue({ errorMessage: '' })],
])('it reports "%s"', async (error, cause) => {
  cause();
  expect(await quickCreateSession({ vendor: 'norvo', prompt: 'Hello' })).toEqual({ ok: false, error });
});
