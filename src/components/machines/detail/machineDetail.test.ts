import { beforeEach, expect, test, vi } from 'vitest';
import { connectMachines, machineRow, resetStores, storeSessions } from '@/sync/personas/personas.fixture';
import { storage } from '@/sync/store/storage';
import { machineKnownPaths, machineLiveness, machineRecentSessions } from './machineDetailModel';
import { startSessionIn } from './useMachineDetailActions';

const { confirm, spawn } = vi.hoisted(() => ({ confirm: vi.fn(), spawn: vi.fn() }));
vi.mock('expo-router', () => ({ router: { push: vi.fn() } }));
vi.mock('@/modal', () => ({ Modal: { confirm } }));
vi.mock('@/components/navigation/useNavigateToSession', () => ({}));
vi.mock('@/sync/ops/sessionSpawn', () => ({ machineSpawnNewSession: spawn }));

const computer = {
  host: 'desk',
  platform: 'windows',
  pelluCliVersion: '1',
  pelluHomeDir: 'C:\\Ada\\.pellu',
  homeDir: 'C:\\Ada\\',
};

beforeEach(() => {
  vi.resetAllMocks();
  resetStores();
  connectMachines();
  storage.getState().applyMachines([{ ...machineRow('m'), metadata: computer }]);
});

test('a missing folder is created after a confirmation, and each attempt confirms the warning about a full disk', async () => {
  const worst = { label: 'Data', path: '/', freeBytes: 1e9, totalBytes: 1e12 };
  storage.getState().applyMachineSnapshot('m', { diskPressure: { level: 'critical', worst } });
  spawn.mockResolvedValueOnce({ type: 'requestToApproveDirectoryCreation', directory: 'C:\\Ada\\new' });
  spawn.mockResolvedValueOnce({ type: 'success', sessionId: 's' });
  confirm.mockResolvedValue(true);
  expect(await startSessionIn('m', ' ~/new ')).toBe('s');
  expect(confirm.mock.calls.map(([title]) => title)).toEqual([
    'Disk space is critically low',
    'Create folder?',
    'Disk space is critically low',
  ]);
  expect(spawn.mock.calls.map(([request]) => request)).toEqual(
    [false, true].map((approvedNewDirectoryCreation) => ({
      machineId: 'm',
      directory: 'C:\\Ada\\new',
      approvedNewDirectoryCreation,
    })),
  );

  confirm.mockResolvedValue(false);
  expect(await startSessionIn('m', '~')).toBeNull();
  expect(spawn).toHaveBeenCalledTimes(2);
});

test("the action fails with the machine's refusal", async () => {
  spawn.mockResolvedValueOnce({ type: 'error', errorMessage: 'No agent is installed' });
  await expect(startSessionIn('m', '~')).rejects.toThrow('No agent is installed');
});

test("a machine lists its own conversations by the user's last message, and each folder once", () => {
  const on = (machineId: string, path: string, flavor = 'norvo') => ({
    machineId,
    path,
    host: 'desk',
    flavor,
  });
  const sessions = [
    ...storeSessions(
      { id: 'old', updatedAt: 9, lastUserMessageAt: 1, metadata: on('m', '/b') },
      { id: 'never-written-to', updatedAt: 5, metadata: on('m', '/a') },
      { id: 'task', updatedAt: 8, metadata: on('m', '/b', 'task') },
      { id: 'elsewhere', updatedAt: 7, metadata: on('other', '/c') },
    ).values(),
  ];
  expect(machineRecentSessions(sessions, 'm').map(({ id }) => id)).toEqual(['never-written-to', 'old']);
  expect(machineKnownPaths(sessions, 'm')).toEqual(['/a', '/b']);
});

test('a machine that is shutting down counts as stopped, even after a recent heartbeat', () => {
  const liveness = (daemonLastKnownStatus: 'running' | 'shutting-down') =>
    machineLiveness({ metadata: { ...computer, daemonLastKnownStatus } }, true);
  expect([liveness('running'), liveness('shutting-down')]).toEqual(['likely alive', 'stopped']);
});
