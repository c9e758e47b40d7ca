/*
 * Checks that the stored list of thread projects follows the archive kept by a machine, and that
 * failures are thrown. The real store is filled with a machine, sessions and folders, and only the
 * socket is scripted. Machine `m` announces the archive capability before each test; without it
 * both functions return before they send anything.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { publishProjectArchive, reconcileProjectArchives } from './projectArchive';

const call = vi.spyOn(apiSocket, 'machineRPC');
const { applyDaemonInfo, applyMachines, applySessions, upsertThreadProject } = storage.getState();

const folders = () =>
  storage.getState().cachedThreadProjects.map(({ machineId, workdir }) => `${machineId} ${workdir}`);

beforeEach(() => {
  call.mockReset();
  applyDaemonInfo('m', { version: '1', capabilities: ['project-archive.v1'] });
});

test('an archived folder leaves the list once no session of its machine works there', async () => {
  applyMachines([
    {
      id: 'm',
      seq: 1,
      createdAt: 1,
      updatedAt: 1,
      active: true,
      activeAt: 1,
      metadata: {
        host: 'desk',
        platform: 'linux',
        pelluCliVersion: '1',
        pelluHomeDir: '/h',
        homeDir: '/home/ada',
      },
      metadataVersion: 1,
      hostState: null,
      hostStateVersion: 0,
    },
  ]);
  // With the home folder of `m`, '~/used' means '/home/ada/used', so session `a` protects that
  // folder. Session `b` works in the idle folder on another machine and protects nothing on `m`.
  applySessions([
    sessionRow({ id: 'a', metadata: { path: '~/used', host: 'desk', machineId: 'm' } }),
    sessionRow({ id: 'b', metadata: { path: '/home/ada/idle', host: 'other', machineId: 'n' } }),
  ]);
  for (const workdir of ['/home/ada/used', '~/idle', '~/kept'])
    upsertThreadProject({ machineId: 'm', workdir });
  upsertThreadProject({ machineId: 'n', workdir: '/home/ada/idle' });

  // The trailing slashes differ from the stored spelling on purpose: '/home/ada/idle/' still has
  // to remove '~/idle'. The same path on `n` stays.
  call.mockResolvedValue({ success: true, workdirs: ['/home/ada/used/', '/home/ada/idle/'] });
  await reconcileProjectArchives('m');
  expect(call.mock.lastCall?.slice(0, 3)).toEqual(['m', 'list-project-archives', {}]);
  expect(folders()).toEqual(['m /home/ada/used', 'm ~/kept', 'n /home/ada/idle']);
});

test('a refusal reaches the caller, and a machine that keeps no archives is never asked', async () => {
  // The first answer carries its own error text; the null that follows has none, so each caller's
  // fallback message appears.
  call.mockResolvedValueOnce({ success: false, error: 'read-only' }).mockResolvedValue(null);
  await expect(publishProjectArchive('m', '/w')).rejects.toThrow('read-only');
  await expect(publishProjectArchive('m', '/w')).rejects.toThrow('Project archive failed');
  await expect(reconcileProjectArchives('m')).rejects.toThrow('Project archive snapshot failed');

  call.mockClear();
  await publishProjectArchive('other', '/w');
  await reconcileProjectArchives('other');
  expect(call).not.toHaveBeenCalled();
});
