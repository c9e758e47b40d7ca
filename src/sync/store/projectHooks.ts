/**
 * What screens read of projects. A project is changed in place and looked up anew on every write of the store: its
 * readers draw again for another project, list or git status, not for a change inside the project.
 */
import { useShallow } from 'zustand/react/shallow';
import type { GitStatus } from '../projects/gitStatus';
import type { Project } from '../projects/projectManager';
import type { CachedThreadProject } from '../settings/persistence';
import { useStorage } from './storage';

type Id = string | null | undefined;

/** The most recently updated first. */
export function useProjects(): readonly Project[] {
  return useStorage(useShallow((state) => state.getProjects()));
}

export function useProject(projectId: Id): Project | null {
  return useStorage((state) => state.getProject(projectId ?? ''));
}

export function useProjectForSession(sessionId: Id): Project | null {
  return useStorage((state) => state.getProjectForSession(sessionId ?? ''));
}

export function useProjectSessions(projectId: Id): readonly string[] {
  return useStorage(useShallow((state) => state.getProjectSessions(projectId ?? '')));
}

export function useProjectGitStatus(projectId: Id): GitStatus | null {
  return useStorage(useShallow((state) => state.getProjectGitStatus(projectId ?? '')));
}

export function useSessionProjectGitStatus(sessionId: Id): GitStatus | null {
  return useStorage(useShallow((state) => state.getSessionProjectGitStatus(sessionId ?? '')));
}

export function useCachedThreadProjects(): readonly CachedThreadProject[] {
  return useStorage((state) => state.cachedThreadProjects);
}
