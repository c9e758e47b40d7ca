/** The git status of projects, and the project folders remembered on this device. */
import { withEntry } from '@/utils/mapEntries';
import { projectIdOf } from '../projects/projects';
import {
  type CachedThreadProject,
  loadCachedThreadProjects,
  saveCachedThreadProjects,
} from '../settings/persistence';
import type { ProjectActions, StorageGet, StorageSet } from './actionTypes';
import { addThreadProject, orderThreadProjects, removeThreadProject } from './threadProjects';

type ThreadProjects = readonly CachedThreadProject[];

export function createProjectActions(set: StorageSet, get: StorageGet): ProjectActions {
  // Reads the machine at the time of the call, so a home folder that arrives later counts for the
  // next change. Gives undefined while the machine or its metadata is unknown.
  const homeDirOf = (machineId: string) => get().machines.get(machineId)?.metadata?.homeDir;

  /** Applies the change to the stored list separately, since another tab of the browser may have written to it. */
  function changeThreadProjects(change: (projects: ThreadProjects, now: number) => ThreadProjects): void {
    // Both runs of the change get the same time, so the stored list and the store's list cannot
    // differ in it.
    const now = Date.now();
    const stored = loadCachedThreadProjects();
    const toStore = change(stored, now);
    // A change that returns the very list it was given has altered nothing, and then nothing is
    // written.
    if (toStore !== stored) saveCachedThreadProjects(toStore);
    const cachedThreadProjects = change(get().cachedThreadProjects, now);
    if (cachedThreadProjects !== get().cachedThreadProjects) set({ cachedThreadProjects });
  }

  return {
    applyGitStatus: (sessionId, status) => {
      const projectId = projectIdOf(get().sessions.get(sessionId));
      if (projectId === null) return;
      // The status is kept by project, not by session, so sessions with the same project id share
      // it. A null status is recorded too, with its time, and replaces the last one.
      const read = { status, readAt: Date.now() };
      set((state) => ({ projectGitStatus: withEntry(state.projectGitStatus, projectId, read) }));
    },

    upsertThreadProject: ({ machineId, workdir }) =>
      changeThreadProjects((projects, now) => addThreadProject(projects, machineId, workdir, now)),
    deleteThreadProject: (machineId, workdir) =>
      changeThreadProjects((projects) =>
        removeThreadProject(projects, machineId, workdir, homeDirOf(machineId)),
      ),
    setThreadProjectOrder: (machineId, workdirs) =>
      changeThreadProjects((projects, now) =>
        orderThreadProjects(projects, machineId, workdirs, homeDirOf(machineId), now),
      ),
  };
}
