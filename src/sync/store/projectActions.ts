/** The projects that the sessions form, their git status, and the project folders remembered on this device. */
import { withEntry } from '@/utils/mapEntries';
import { projectManager } from '../projects/projectManager';
import { type CachedThreadProject, saveCachedThreadProjects } from '../settings/persistence';
import type { ProjectActions, StorageGet, StorageSet } from './actionTypes';
import { addThreadProject, orderThreadProjects, removeThreadProject } from './threadProjects';

export function createProjectActions(set: StorageSet, get: StorageGet): ProjectActions {
  const homeDirOf = (machineId: string) => get().machines.get(machineId)?.metadata?.homeDir;

  function keepThreadProjects(cachedThreadProjects: readonly CachedThreadProject[]): void {
    if (cachedThreadProjects === get().cachedThreadProjects) return;
    saveCachedThreadProjects(cachedThreadProjects);
    set({ cachedThreadProjects });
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
      keepThreadProjects(addThreadProject(get().cachedThreadProjects, machineId, workdir, Date.now())),
    deleteThreadProject: (machineId, workdir) =>
      keepThreadProjects(
        removeThreadProject(get().cachedThreadProjects, machineId, workdir, homeDirOf(machineId)),
      ),
    setThreadProjectOrder: (machineId, workdirs) =>
      keepThreadProjects(
        orderThreadProjects(
          get().cachedThreadProjects,
          machineId,
          workdirs,
          homeDirOf(machineId),
          Date.now(),
        ),
      ),
  };
}
