/** Removes sessions from the store that their machine no longer lists, except those that are still shown. */
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import { storage } from '../store/storage';
import type { Session, StorageState } from '../store/types';
import { hasLiveSubscriber, hasTranscriptMemoryPin } from '../transcript/loadRules/liveSubscription';
import { forgetSession } from './forgetSession';

const explicitHolds = new Map<string, number>();

/**
 * Protects a session that the user opened by its address, while the machines are searched for it. Returns the function that
 * ends the protection.
 */
export function holdExplicitSession(sessionId: string): () => void {
  if (!sessionId) return () => {};
  explicitHolds.set(sessionId, (explicitHolds.get(sessionId) ?? 0) + 1);
  let isActive = true;
  return () => {
    const count = explicitHolds.get(sessionId) ?? 0;
    if (!isActive || count === 0) return;
    isActive = false;
    if (count > 1) explicitHolds.set(sessionId, count - 1);
    else explicitHolds.delete(sessionId);
  };
}

/** No machine has the session, so nothing protects it any longer. */
export function forgetExplicitSession(sessionId: string): void {
  explicitHolds.delete(sessionId);
}

export function isExplicitSession(sessionId: string): boolean {
  return explicitHolds.has(sessionId);
}

export function isHeldByUi(sessionId: string): boolean {
  return isExplicitSession(sessionId) || hasLiveSubscriber(sessionId) || hasTranscriptMemoryPin(sessionId);
}

/** Only live sessions are pruned: one that has ended may merely have left the list. */
export function staleSessionIdsToPrune(
  sessions: Iterable<Session>,
  machineId: string,
  listedIds: ReadonlySet<string>,
  canPrune: (sessionId: string) => boolean,
): string[] {
  return [...sessions]
    .filter(
      ({ id, active, metadata }) =>
        active && metadata?.machineId === machineId && !listedIds.has(id) && canPrune(id),
    )
    .map(({ id }) => id);
}

/**
 * @param rowsAtRequestStart the store's sessions when the list was requested: a later one may have begun after the machine
 * had made its list
 */
export function pruneSessionsMissingFromList(
  sync: Parameters<typeof forgetSession>[0],
  machineId: string,
  listedIds: ReadonlySet<string>,
  rowsAtRequestStart: StorageState['sessions'],
): void {
  const staleIds = staleSessionIdsToPrune(
    storage.getState().sessions.values(),
    machineId,
    listedIds,
    (id) => rowsAtRequestStart.has(id) && sessionVisibilityGuard.accepts(id) && !isHeldByUi(id),
  );
  // Another device may have archived them: a machine reports only deleted ones as such.
  for (const id of staleIds) forgetSession(sync, id, { isArchived: true });
}
