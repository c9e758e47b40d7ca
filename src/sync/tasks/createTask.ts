/** Whether a persona takes new tasks, each in a thread of its own, and in which projects. */
import type { DaemonCapabilityStatus } from '../store/machineHooks';

export const WOBBA_TASK_CAPABILITY = 'wobba.task.v1';

export type CreatedTask = { threadId: string; wobbaId: string };

export function canCreateTask(
  wobba: { id: string } | null | undefined,
  status: DaemonCapabilityStatus,
): boolean {
  return Boolean(wobba?.id) && status === 'supported';
}

/** The persona's own folder first, then those of the known projects. */
export function taskProjectChoices(
  workdir: string | null | undefined,
  projectPaths: readonly string[],
): string[] {
  const paths = [workdir ?? '', ...projectPaths].map((path) => path.trim());
  return [...new Set(paths.filter(Boolean))];
}
