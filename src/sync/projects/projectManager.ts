/** Groups the sessions that work in the same directory of the same machine into projects, in memory. */
import type { MachineMetadata } from '../session/machineMetadata';
import type { GitStatus } from './gitStatus';

export type ProjectKey = { machineId: string; path: string };

export type Project = {
  id: string;
  key: ProjectKey;
  /** In the order in which they joined. */
  sessionIds: string[];
  machineMetadata?: MachineMetadata;
  createdAt: number;
  updatedAt: number;
  /** Absent until the first status arrives. */
  gitStatus?: GitStatus | null;
  lastGitStatusUpdate?: number;
};
