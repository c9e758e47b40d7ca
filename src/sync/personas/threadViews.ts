/** Where a persona's thread is shown. */
import type { OpenThreadRef } from './wobbaRecords';
import { wobbaThreadHref } from './wobbaRoutes';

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
