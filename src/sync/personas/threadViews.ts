/** What screens show of personas and their threads, and where a thread opens. */
import type { OpenThreadRef, WobbaRecord, WobbaThread } from './wobbaRecords';
import { wobbaThreadHref } from './wobbaRoutes';
import { isExternalProjectWobba, projectWobbaWorkdirLabel } from './workspaces/locationLabels';

const SEARCHED_PATH_MAX_CHARS = 120;

/** "shell": the caller marks the thread as open and goes to its persona's home. */
export type WobbaThreadOpenTarget = { kind: 'in-place' } | { kind: 'shell' } | { kind: 'push'; href: string };

export function wobbaThreadOpenTarget(
  input: OpenThreadRef & { pathname: string | null | undefined; wide: boolean; phoneHomeShowsMain: boolean },
): WobbaThreadOpenTarget {
  const path = input.pathname || '/';
  if (input.wide) return { kind: /^\/(wobba\/[^/]+\/?)?$/.test(path) ? 'in-place' : 'shell' };
  if (path === '/' && input.phoneHomeShowsMain) return { kind: 'in-place' };
  return { kind: 'push', href: wobbaThreadHref(input.wobbaId, input.threadId) };
}

/** Whether a home that turns to another persona leaves a thread of the previous one open. */
export function shouldCloseOpenThread(
  previousWobbaId: string | null | undefined,
  wobbaId: string | null | undefined,
  openThread: OpenThreadRef | null | undefined,
): boolean {
  if (!previousWobbaId || !wobbaId || previousWobbaId === wobbaId) return false;
  return openThread?.wobbaId === previousWobbaId;
}

export type WobbaHeaderThreadStatus = { kind: 'waiting' | 'running'; count: number };

/**
 * The status in a persona's header: all that waits for the user, as soon as some of it stands outside the main
 * conversation, else how many threads run.
 */
export function wobbaHeaderThreadStatus(
  threads: readonly Pick<WobbaThread, 'status'>[],
  waiting: readonly { sessionId: string | null }[],
  mainThreadIds: readonly string[],
): WobbaHeaderThreadStatus | null {
  if (waiting.some(({ sessionId }) => sessionId && !mainThreadIds.includes(sessionId))) {
    return { kind: 'waiting', count: waiting.length };
  }
  const running = threads.filter(({ status }) => status === 'running').length;
  return running > 0 ? { kind: 'running', count: running } : null;
}

/** `searchablePaths` are the folders in which the persona and its threads have worked. */
export function matchesWobbaSearchQuery(
  wobba: Pick<WobbaRecord, 'name' | 'isDefault' | 'workdir'>,
  query: string,
  homeDir?: string | null,
  searchablePaths: readonly string[] = [],
): boolean {
  const wanted = query.trim().toLowerCase();
  const folders = isExternalProjectWobba(wobba, homeDir)
    ? [wobba.workdir?.trim(), projectWobbaWorkdirLabel(wobba, homeDir, SEARCHED_PATH_MAX_CHARS)]
    : [];
  return [wobba.name, ...folders, ...searchablePaths].some((text) => text?.toLowerCase().includes(wanted));
}

/** A persona's rail leaves out browser tabs that show nothing yet. */
export function railWebTabs<Tab extends { url: string }>(
  tabs: readonly Tab[],
  wobbaSurface: boolean,
  isNewTab: (url: string) => boolean,
): readonly Tab[] {
  return wobbaSurface ? tabs.filter(({ url }) => !isNewTab(url)) : tabs;
}
