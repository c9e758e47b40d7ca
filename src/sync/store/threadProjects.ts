/** The project folders that the user opened on each machine. One folder may be written in several ways. */
import { formatPathRelativeToHome } from '@/utils/paths';
import type { CachedThreadProject } from '../settings/persistence';

type ThreadProjects = readonly CachedThreadProject[];

/** Equal for all spellings of one folder: absolute or below "~", with or without a trailing separator. */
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
  const isKnown = projects.some(
    (project) => project.machineId === machineId && project.workdir.trim() === workdir,
  );
  if (!machineId || !workdir || isKnown) return projects;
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

/** Sets the order of the listed folders, and adds those that are not stored yet. */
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
