/** The project folders that the user opened on each machine. One folder may be written in several ways. */
import { formatPathRelativeToHome } from '@/utils/paths';
import type { CachedThreadProject } from '../settings/persistence';

type ThreadProjects = readonly CachedThreadProject[];

/** Equal for the same folder in full and below "~", with and without a separator at its end. */
export function threadProjectKey(workdir: string, homeDir: string | undefined): string {
  const path = withoutTrailingSeparators(workdir.trim());
  return path && withoutTrailingSeparators(formatPathRelativeToHome(path, homeDir));
}

export function addThreadProject(
  projects: ThreadProjects,
  machineId: string,
  folder: string,
  now: number,
): ThreadProjects {
  const workdir = folder.trim();
  const isHeld = projects.some(
    (project) => project.machineId === machineId && project.workdir.trim() === workdir,
  );
  if (!machineId || !workdir || isHeld) return projects;
  return [...projects, { machineId, workdir, createdAt: now, updatedAt: now }];
}

export function removeThreadProject(
  projects: ThreadProjects,
  machineId: string,
  folder: string,
  homeDir: string | undefined,
): ThreadProjects {
  const key = threadProjectKey(folder, homeDir);
  const rest = projects.filter(
    (project) => project.machineId !== machineId || threadProjectKey(project.workdir, homeDir) !== key,
  );
  return rest.length === projects.length ? projects : rest;
}

/** Gives the listed folders their places; those not remembered yet are added. */
export function orderThreadProjects(
  projects: ThreadProjects,
  machineId: string,
  folders: readonly string[],
  homeDir: string | undefined,
  now: number,
): ThreadProjects {
  if (!machineId || folders.length === 0) return projects;
  const placed = new Map<string, CachedThreadProject>();
  folders.forEach((folder, manualOrder) => {
    const key = threadProjectKey(folder, homeDir);
    if (!key || placed.has(key)) return;
    placed.set(key, { machineId, workdir: folder.trim(), createdAt: now, updatedAt: now, manualOrder });
  });
  const missing = new Map(placed);
  const ordered = projects.map((project) => {
    if (project.machineId !== machineId) return project;
    const key = threadProjectKey(project.workdir, homeDir);
    const manualOrder = placed.get(key)?.manualOrder;
    missing.delete(key);
    return manualOrder === undefined || manualOrder === project.manualOrder
      ? project
      : { ...project, manualOrder };
  });
  return [...ordered, ...missing.values()];
}

function withoutTrailingSeparators(path: string): string {
  return path.replace(/[/\\]+$/, '');
}
