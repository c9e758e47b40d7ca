/** The projects that the sessions form, their git status, and the project folders remembered on this device. */
import { withEntry } from '@/utils/mapEntries';
import { projectManager } from '../projects/projectManager';
import {
  type CachedThreadProject,
  loadCachedThreadProjects,
  saveCachedThreadProjects,
} from '../settings/persistence';
import type { ProjectActions, StorageGet, StorageSet } from './actionTypes';
import { addThreadProject, orderThreadProjects, removeThreadProject } from './threadProjects';

type ThreadProjects = readonly CachedThreadProject[];

export function createProjectActions(set: StorageSet, get: StorageGet): ProjectActions {
  const homeDirOf = (machineId: string) => get().machines.get(machineId)?.metadata?.homeDir;

  /** The stored list gets the change by itself: another tab of the browser may have written to it. */
  function changeThreadProjects(change: (projects: ThreadProjects, now: number) => ThreadProjects): void {
    const now = Date.now();
    const stored = loadCachedThreadProjects();
    const toStore = change(stored, now);
    if (toStore !== stored) saveCachedThreadProjects(toStore);
    const cachedThreadProjects = change(get().cachedThreadProjects, now);
    if (cachedThreadProjects !== get().cachedThreadProjects) set({ cachedThreadProjects });
  }

  return {
    getProjects: () => projectManager.getProjects(),
    getProject: (projectId) => projectManager.getProject(projectId),
    getProjectForSession: (sessionId) => projectManager.getProjectForSession(sessionId),
    getProjectSessions: (projectId) => projectManager.getProjectSessions(projectId),
    getProjectGitStatus: (projectId) => projectManager.getProjectGitStatus(projectId),
    getSessionProjectGitStatus: (sessionId) => projectManager.getSessionProjectGitStatus(sessionId),

    updateSessionProjectGitStatus: (sessionId, status) => {
      projectManager.updateSessionProjectGitStatus(sessionId, status);
      // The projects are no part of the state: an empty change has their readers look again.
      set({});
    },
    applyGitStatus: (sessionId, status) => {
      projectManager.updateSessionProjectGitStatus(sessionId, status);
      set((state) => ({ sessionGitStatus: withEntry(state.sessionGitStatus, sessionId, status) }));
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
