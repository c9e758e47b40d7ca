/** Has the desktop host open a file with an application of the user's choice, or show it in the file manager. */
import { errorText } from '@/utils/errorText';
import { fileExtension } from '@/utils/filePreview';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { frontendLog, isTauri, type LogLevel } from '@/utils/tauri';
import { hostCommand } from './desktopHostCommands';

/** An application, identified by its path. */
export type OpenWithApplication = { path: string; name: string; icon?: string };

type Applications = readonly OpenWithApplication[];
type Icons = Readonly<Record<string, string>>;

// Asking the system is slow, and its answers hardly change: they are kept for as long as the app runs.
const lists = new Map<string, Applications>();
const pendingLists = new InflightDedupe<Applications>();
/** Icons by the path of the application; null for one without an icon. */
const icons = new Map<string, string | null>();
const pendingIcons = new InflightDedupe<Icons>();

/** Files of one extension share their applications. */
export function openWithCacheKey(path: string): string {
  const extension = fileExtension(path);
  return extension ? `ext:${extension}` : `path:${path}`;
}

/** `reason` names the caller in the log. */
export async function loadOpenWithApplicationsForTarget(path: string, reason: string): Promise<Applications> {
  const key = openWithCacheKey(path);
  const about = `reason=${reason} target=${path} key=${key}`;
  const known = lists.get(key);
  if (known) {
    logArtifactOpen(`open-with cache hit ${about} count=${known.length}`);
    return known;
  }
  if (pendingLists.has(key)) logArtifactOpen(`open-with pending hit ${about}`);
  return pendingLists.run(key, async () => {
    const startedAt = Date.now();
    const list = await hostCommand('list_open_with_applications', { path });
    logArtifactOpen(
      `open-with list returned ${about} count=${list.length} elapsedMs=${Date.now() - startedAt}`,
    );
    lists.set(key, list);
    return list;
  });
}

/** Resolves to the icons that were new. Never rejects, and requests no icon twice. */
export async function prefetchOpenWithIcons(applications: Applications, reason: string): Promise<Icons> {
  const appPaths = applications.map(({ path }) => path).filter((path) => !icons.has(path));
  if (appPaths.length === 0) return {};
  const key = [...appPaths].sort().join('\n');
  if (pendingIcons.has(key))
    logArtifactOpen(`open-with icons pending hit reason=${reason} count=${appPaths.length}`);
  return pendingIcons.run(key, async () => {
    const answer = await askForIcons(appPaths, reason);
    const found = new Map(Object.entries(answer));
    for (const path of appPaths) icons.set(path, found.get(path) ?? null);
    return answer;
  });
}

export function applyCachedOpenWithIcons(applications: Applications): OpenWithApplication[] {
  return applications.map((application) => {
    const icon = icons.get(application.path);
    return icon ? { ...application, icon } : application;
  });
}

export async function openFileWithApplication(
  path: string,
  { path: appPath }: OpenWithApplication,
): Promise<void> {
  logArtifactOpen(`open with app target=${path} app=${appPath}`);
  await hostCommand('open_file_with_application', { path, appPath });
  logArtifactOpen(`open with app succeeded target=${path} app=${appPath}`);
}

/** Outside the desktop host there is no file manager, and nothing happens. */
export async function revealInFileManager(path: string): Promise<void> {
  if (!isTauri()) return;
  try {
    await hostCommand('reveal_in_folder', { path });
  } catch (error) {
    frontendLog(`[reveal] failed path=${path}: ${errorText(error)}`, 'error');
    throw error;
  }
}

export function logArtifactOpen(line: string, level?: LogLevel): void {
  frontendLog(`[artifact-open] ${line}`, level);
}

async function askForIcons(appPaths: string[], reason: string): Promise<Icons> {
  const startedAt = Date.now();
  const about = (count: string | number) =>
    `reason=${reason} count=${count} elapsedMs=${Date.now() - startedAt}`;
  try {
    const answer = await hostCommand('get_open_with_application_icons', { appPaths });
    logArtifactOpen(
      `open-with icons batch returned ${about(`${Object.keys(answer).length}/${appPaths.length}`)}`,
    );
    return answer;
  } catch (error) {
    logArtifactOpen(`open-with icons batch failed ${about(appPaths.length)}: ${errorText(error)}`, 'warn');
    return {};
  }
}
