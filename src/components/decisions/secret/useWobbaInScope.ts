/** Finds the conversations of the persona on screen: only their secrets are announced there. */
import { useGlobalSearchParams, usePathname, useRootNavigationState } from 'expo-router';
import type { WobbaHomeMode } from '@/sync/personas/homeMode';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { wobbaById } from '@/sync/personas/wobbaLookup';
import { sessionHref, workbenchActiveWobbaId } from '@/sync/personas/wobbaRoutes';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';

/** The persona on screen is not known yet. */
export const PENDING_SCOPE = Symbol('pending scope');

/** Session ids joined by commas: a string, so that an unchanged scope causes no render. Null where every conversation counts. */
export type WobbaScope = string | null | typeof PENDING_SCOPE;

export function useWobbaInScope(): WobbaScope {
  const pathname = usePathname();
  const { session } = useGlobalSearchParams<{ session?: string }>();
  // A phone's home shows every conversation.
  const shownPath = pathname === '/' && session ? sessionHref(session) : pathname;
  const path = useRootNavigationState()?.key ? shownPath : null;
  const mode = useWobbaHomeMode();
  return useWobbaStore((state) => wobbaScope(path, mode, state));
}

export function wobbaScope(
  path: string | null,
  mode: WobbaHomeMode,
  { wobbas, threadsByWobba, rootWobbaId }: Pick<WobbaStoreState, 'wobbas' | 'threadsByWobba' | 'rootWobbaId'>,
): WobbaScope {
  if (mode === 'pending') return PENDING_SCOPE;
  if (mode !== 'wobba') return null;
  if (!path || (path === '/' && !rootWobbaId)) return PENDING_SCOPE;
  const wobba = wobbaById(
    wobbas,
    path === '/' ? rootWobbaId : workbenchActiveWobbaId(path, wobbas, threadsByWobba),
  );
  if (!wobba) return null;
  const threads = threadsByWobba.get(wobba.id) ?? [];
  const ids = [
    wobba.mainThreadId,
    ...(wobba.continuationChain ?? []),
    ...threads.map(({ threadId }) => threadId),
  ];
  return ids.filter(Boolean).join(',');
}
