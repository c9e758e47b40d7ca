/** Groups the sessions that work in the same directory of the same machine into projects, in memory. */
import type { MachineMetadata } from '../session/machineMetadata';
import type { Session } from '../store/types';
import type { GitStatus } from './gitStatus';

/**
 * Two keys are the same project when keyText gives the same text for them, so the maps look up
 * that text and not the object.
 */
export type ProjectKey = { machineId: string; path: string };

/** Changed in place. */
export type Project = {
  id: string;
  key: ProjectKey;
  /** In the order in which they joined. */
  sessionIds: string[];
  /**
   * Replaced as a whole when another object comes in; a call without metadata leaves the held one.
   */
  machineMetadata?: MachineMetadata;
  createdAt: number;
  /**
   * Moves when a session joins or leaves, when the machine metadata is replaced and when a git
   * status is written. It decides the place in getProjects.
   */
  updatedAt: number;
  /** Absent until the first status arrives. */
  gitStatus?: GitStatus | null;
  lastGitStatusUpdate?: number;
};

/**
 * One shared list, so that asking again for an unknown project returns the same reference.
 */
const NO_SESSION_IDS: readonly string[] = [];

type GroupedSession = Pick<Session, 'id' | 'metadata'>;

export function createProjectKey(machineId: string, path: string): ProjectKey {
  return { machineId, path };
}

export class ProjectManager {
  private readonly projects = new Map<string, Project>();
  private readonly projectIdByKey = new Map<string, string>();
  /**
   * Holds one project per session. It has to change together with that project's sessionIds,
   * because removeSession relies on the two agreeing.
   */
  private readonly projectIdBySession = new Map<string, string>();
  private nextNumber = 1;

  // Screens ask on every write of the store, so the lists they get are kept until something changes.
  private newestFirst: readonly Project[] | null = null;
  private readonly sessionLists = new Map<string, readonly string[]>();

  getOrCreateProject(key: ProjectKey, machineMetadata?: MachineMetadata): Project {
    const held = this.projectOfKey(key);
    if (!held) return this.createProject(key, machineMetadata);
    // Compared by reference: an equal copy counts as new and moves the project to the front.
    if (machineMetadata && machineMetadata !== held.machineMetadata) {
      held.machineMetadata = machineMetadata;
      this.touch(held);
    }
    return held;
  }

  addSession({ id, metadata }: GroupedSession, machineMetadata?: MachineMetadata): void {
    if (!metadata?.machineId || !metadata.path) return;
    const key = createProjectKey(metadata.machineId, metadata.path);
    const project = this.getOrCreateProject(key, machineMetadata);
    // A repeated call ends here, before touch, so it changes neither the order nor the kept lists.
    if (this.projectIdBySession.get(id) === project.id) return;
    // Leaving comes before joining: removeSession finds the old project through projectIdBySession
    // and deletes that entry, which would be the new one if it ran after the set below.
    this.removeSession(id);
    project.sessionIds.push(id);
    this.projectIdBySession.set(id, project.id);
    this.touch(project);
  }

  removeSession(sessionId: string): void {
    const project = this.getProjectForSession(sessionId);
    if (!project) return;
    // The id is in the list as long as both records agree. With an index of -1, splice would cut
    // off the last session instead.
    project.sessionIds.splice(project.sessionIds.indexOf(sessionId), 1);
    this.projectIdBySession.delete(sessionId);
    this.touch(project);
    // The git status goes with the project. If the same directory is used again, it gets a project
    // with a new number.
    if (project.sessionIds.length === 0) this.removeProject(project.id);
  }

  removeProject(projectId: string): void {
    const project = this.projects.get(projectId);
    if (!project) return;
    for (const sessionId of project.sessionIds) this.projectIdBySession.delete(sessionId);
    this.projectIdByKey.delete(keyText(project.key));
    this.projects.delete(projectId);
    this.sessionLists.delete(projectId);
    this.newestFirst = null;
  }

  /** The most recently updated first. */
  getProjects(): readonly Project[] {
    // Sorts a copy of the values, so times of 10, 30 and 20 come out as 30, 20, 10. Projects with
    // equal times stay in the order of their creation.
    this.newestFirst ??= [...this.projects.values()].sort((a, b) => b.updatedAt - a.updatedAt);
    return this.newestFirst;
  }

  getProject(projectId: string): Project | null {
    return this.projects.get(projectId) ?? null;
  }

  getProjectForSession(sessionId: string): Project | null {
    return this.getProject(this.projectIdBySession.get(sessionId) ?? '');
  }

  /** A copy: later changes of the project don't reach it. */
  getProjectSessions(projectId: string): readonly string[] {
    const project = this.projects.get(projectId);
    if (!project) return NO_SESSION_IDS;
    // The copy is kept until touch or removeProject drops it, so callers get the same reference
    // while the project is unchanged.
    const copy = this.sessionLists.get(projectId) ?? [...project.sessionIds];
    this.sessionLists.set(projectId, copy);
    return copy;
  }

  /** Takes all sessions there are: those that are missing leave their projects. */
  updateSessions(
    sessions: readonly GroupedSession[],
    machineMetadataById?: ReadonlyMap<string, MachineMetadata>,
  ): void {
    const listedIds = new Set(sessions.map(({ id }) => id));
    // Leaving comes before joining, which shows in the ids: if project_1 holds only session a and
    // the new list has only b for the same key, project_1 is removed and b opens project_2.
    for (const sessionId of [...this.projectIdBySession.keys()]) {
      if (!listedIds.has(sessionId)) this.removeSession(sessionId);
    }
    for (const session of sessions) {
      this.addSession(session, machineMetadataById?.get(session.metadata?.machineId ?? ''));
    }
  }

  updateProjectGitStatus(key: ProjectKey, status: GitStatus | null): void {
    this.writeGitStatus(this.projectOfKey(key), status);
  }

  updateProjectGitStatusById(projectId: string, status: GitStatus | null): void {
    this.writeGitStatus(this.getProject(projectId), status);
  }

  updateSessionProjectGitStatus(sessionId: string, status: GitStatus | null): void {
    this.writeGitStatus(this.getProjectForSession(sessionId), status);
  }

  /**
   * Clearing counts as a write: it sets both times to now and so moves the project to the front.
   */
  clearProjectGitStatus(projectId: string): void {
    this.updateProjectGitStatusById(projectId, null);
  }

  /**
   * Null stands for an unknown project, for a status that has not arrived and for one written as
   * null.
   */
  getProjectGitStatus(projectId: string): GitStatus | null {
    return this.getProject(projectId)?.gitStatus ?? null;
  }

  getSessionProjectGitStatus(sessionId: string): GitStatus | null {
    return this.getProjectForSession(sessionId)?.gitStatus ?? null;
  }

  clear(): void {
    this.projects.clear();
    this.projectIdByKey.clear();
    this.projectIdBySession.clear();
    this.sessionLists.clear();
    this.newestFirst = null;
    // Numbers start over, so an id kept from before the call can name a different project
    // afterwards.
    this.nextNumber = 1;
  }

  getStats(): { projectCount: number; sessionCount: number; avgSessionsPerProject: number } {
    const projectCount = this.projects.size;
    const sessionCount = this.projectIdBySession.size;
    const average = projectCount === 0 ? 0 : sessionCount / projectCount;
    // Rounds to two decimals: 5 sessions in 3 projects give 1.666…, then 167 / 100 = 1.67.
    return { projectCount, sessionCount, avgSessionsPerProject: Math.round(average * 100) / 100 };
  }

  private projectOfKey(key: ProjectKey): Project | null {
    return this.getProject(this.projectIdByKey.get(keyText(key)) ?? '');
  }

  private createProject(key: ProjectKey, machineMetadata: MachineMetadata | undefined): Project {
    const now = Date.now();
    const id = `project_${this.nextNumber}`;
    const project: Project = { id, key, sessionIds: [], machineMetadata, createdAt: now, updatedAt: now };
    this.nextNumber += 1;
    this.projects.set(id, project);
    this.projectIdByKey.set(keyText(key), id);
    this.newestFirst = null;
    return project;
  }

  private writeGitStatus(project: Project | null, status: GitStatus | null): void {
    if (!project) return;
    project.gitStatus = status;
    project.lastGitStatusUpdate = Date.now();
    this.touch(project);
  }

  /**
   * Projects are changed in place, so a change has to end here: otherwise getProjects and
   * getProjectSessions would go on returning their kept lists.
   */
  private touch(project: Project): void {
    project.updatedAt = Date.now();
    this.newestFirst = null;
    this.sessionLists.delete(project.id);
  }
}

export const projectManager = new ProjectManager();

/**
 * Machine m with path /app gives m:/app. Storing and deleting in projectIdByKey both go through
 * this text.
 */
export function keyText({ machineId, path }: ProjectKey): string {
  return `${machineId}:${path}`;
}
