/** Machines remember which project folders the user archived; the app's list of thread projects follows them. */
import { z } from 'zod';
import { readRows } from '@/utils/lenient';
import { machineHasCapability } from '../socket/daemonCapabilities';
import { storage } from '../store/storage';
import { threadProjectKey } from '../store/threadProjects';
import { askMachine, unwrapOrThrow } from './envelope';

/** Reports to the machine that a folder is archived. A machine that keeps no archives gets no request. */
export async function publishProjectArchive(machineId: string, workdir: string): Promise<void> {
  if (!machineHasCapability(machineId, 'project-archive.v1')) return;
  unwrapOrThrow(await askMachine(machineId, 'archive-project', { workdir }), 'Project archive failed');
}

/** Removes the folders that the machine has archived from the list, except those in which a session still works. */
export async function reconcileProjectArchives(machineId: string): Promise<void> {
  if (!machineHasCapability(machineId, 'project-archive.v1')) return;
  const { success, workdirs } = await askMachine(machineId, 'list-project-archives');
  if (success !== true) throw new Error('Project archive snapshot failed');

  const { sessions, machines, deleteThreadProject } = storage.getState();
  const homeDir = machines.get(machineId)?.metadata?.homeDir;
  const inUse = new Set<string>();
  for (const { metadata } of sessions.values()) {
    if (metadata?.machineId === machineId) inUse.add(threadProjectKey(metadata.path, homeDir));
  }
  for (const workdir of readRows(workdirs, z.string())) {
    if (!inUse.has(threadProjectKey(workdir, homeDir))) deleteThreadProject(machineId, workdir);
  }
}
