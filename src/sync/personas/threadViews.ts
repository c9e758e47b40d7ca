/** What screens show of personas and their threads, and where a thread opens. */
import { CARD_KINDS } from '@/attention/cardKinds';
import type { DecisionCard } from '@/attention/decisionCard';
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

export type WobbaHeaderThreadStatus = { kind: 'waiting' | 'running'; count: number; threadIds: string[] };

/** The status in a persona's header: how many cards wait for the user, else how many threads run. */
export function wobbaHeaderThreadStatus(
  threads: readonly WobbaThread[],
  cards: readonly Pick<DecisionCard, 'kind' | 'sessionId'>[],
): WobbaHeaderThreadStatus | null {
  const threadIdOf = new Map(
    threads.flatMap(({ threadId, aliasIds = [] }) =>
      [threadId, ...aliasIds].map((id) => [id, threadId] as const),
    ),
  );
  const waiting = cards.flatMap(({ kind, sessionId }) =>
    CARD_KINDS[kind].waits ? (threadIdOf.get(sessionId ?? '') ?? []) : [],
  );
  if (waiting.length > 0) return { kind: 'waiting', count: waiting.length, threadIds: [...new Set(waiting)] };
  const running = threads.filter(({ status }) => status === 'running').map(({ threadId }) => threadId);
  return running.length > 0 ? { kind: 'running', count: running.length, threadIds: running } : null;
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
