/** The sessions that work in the same folder of the same machine form a project, with one git status for all of them. */
import { rememberLast } from '@/utils/remember';
import type { Session, StorageState } from '../store/types';
import type { GitStatus } from './gitStatus';

type ProjectKey = { machineId: string; path: string };

export type Project = {
  /** The key as a string. */
  id: string;
  key: ProjectKey;
  sessionIds: readonly string[];
};

type Projects = Pick<StorageState, 'sessions' | 'projectGitStatus'>;

const NO_SESSION_IDS: readonly string[] = [];

/** Null while the session's machine or folder is not known. */
export function projectIdOf(session: Pick<Session, 'metadata'> | undefined): string | null {
  const key = projectKeyOf(session);
  return key && keyText(key);
}

function projectKeyOf(session: Pick<Session, 'metadata'> | undefined): ProjectKey | null {
  const { machineId, path } = session?.metadata ?? {};
  return machineId && path ? { machineId, path } : null;
}

function keyText({ machineId, path }: ProjectKey): string {
  return `${machineId}:${path}`;
}

/** Sorted by the latest start of a session or read of the git status, the newest first. */
export function getProjects({ sessions, projectGitStatus }: Projects): readonly Project[] {
  return deriveProjects(sessions, projectGitStatus);
}

export function getProject(state: Projects, projectId: string): Project | null {
  return getProjects(state).find(({ id }) => id === projectId) ?? null;
}

export function getProjectForSession(state: Projects, sessionId: string): Project | null {
  const projectId = projectIdOf(state.sessions.get(sessionId));
  return projectId === null ? null : getProject(state, projectId);
}

export function getProjectSessions(state: Projects, projectId: string): readonly string[] {
  return getProject(state, projectId)?.sessionIds ?? NO_SESSION_IDS;
}

export function getProjectGitStatus({ projectGitStatus }: Projects, projectId: string): GitStatus | null {
  return projectGitStatus.get(projectId)?.status ?? null;
}

export function getSessionProjectGitStatus(state: Projects, sessionId: string): GitStatus | null {
  return getProjectGitStatus(state, projectIdOf(state.sessions.get(sessionId)) ?? '');
}

/** A change that leaves the list as it was, such as a message in one of the sessions, returns the same list. */
const deriveProjects = rememberLast(
  (sessions: Projects['sessions'], gitStatuses: Projects['projectGitStatus']): readonly Project[] => {
    const projects = new Map<string, Project & { sessionIds: string[] }>();
    const updatedAt = new Map([...gitStatuses].map(([id, { readAt }]) => [id, readAt]));
    for (const session of sessions.values()) {
      const key = projectKeyOf(session);
      if (!key) continue;
      const id = keyText(key);
      const project = projects.get(id) ?? { id, key, sessionIds: [] };
      project.sessionIds.push(session.id);
      projects.set(id, project);
      updatedAt.set(id, Math.max(updatedAt.get(id) ?? 0, session.createdAt));
    }
    return [...projects.values()].sort((a, b) => (updatedAt.get(b.id) ?? 0) - (updatedAt.get(a.id) ?? 0));
  },
);
