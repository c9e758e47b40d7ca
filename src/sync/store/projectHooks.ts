/** Hooks for projects. */
import type { GitStatus } from '../projects/gitStatus';
import {
  getProject,
  getProjectForSession,
  getProjectGitStatus,
  getProjectSessions,
  getProjects,
  getSessionProjectGitStatus,
  type Project,
} from '../projects/projects';
import type { CachedThreadProject } from '../settings/persistence';
import { useStorage } from './storage';

/**
 * React needs the same hooks in each render, so a component can call these before it has an id.
 */
type Id = string | null | undefined;

export function useProjects(): readonly Project[] {
  return useStorage(getProjects);
}

export function useProject(projectId: Id): Project | null {
  return useStorage((state) => getProject(state, projectId ?? ''));
}

export function useProjectForSession(sessionId: Id): Project | null {
  return useStorage((state) => getProjectForSession(state, sessionId ?? ''));
}

export function useProjectSessions(projectId: Id): readonly string[] {
  return useStorage((state) => getProjectSessions(state, projectId ?? ''));
}

export function useProjectGitStatus(projectId: Id): GitStatus | null {
  return useStorage((state) => getProjectGitStatus(state, projectId ?? ''));
}

/**
 * Goes through the session to its project, so sessions that share a folder get the same status.
 */
export function useSessionProjectGitStatus(sessionId: Id): GitStatus | null {
  return useStorage((state) => getSessionProjectGitStatus(state, sessionId ?? ''));
}

/**
 * Gives the list held in the store, for all machines together, and not the copy in the device's
 * storage, which another tab may have changed since.
 */
export function useCachedThreadProjects(): readonly CachedThreadProject[] {
  return useStorage((state) => state.cachedThreadProjects);
}
