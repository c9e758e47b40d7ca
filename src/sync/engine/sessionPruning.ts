/** Takes sessions that their machine no longer lists out of the store, but never one that somebody looks at. */
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import { storage } from '../store/storage';
import type { Session, StorageState } from '../store/types';
import { hasLiveSubscriber, hasTranscriptMemoryPin } from '../transcript/loadRules/liveSubscription';
import { forgetSession } from './forgetSession';

const explicitHolds = new Map<string, number>();

/** Keeps a session that the user opened by its address, while the machines are asked for it. Gives the release. */
export function holdExplicitSession(sessionId: string): () => void {
  if (!sessionId) return () => {};
  explicitHolds.set(sessionId, (explicitHolds.get(sessionId) ?? 0) + 1);
  let isHeld = true;
  return () => {
    const count = explicitHolds.get(sessionId) ?? 0;
    if (!isHeld || count === 0) return;
    isHeld = false;
    if (count > 1) explicitHolds.set(sessionId, count - 1);
    else explicitHolds.delete(sessionId);
  };
}

/** No machine has the session: whoever holds it holds nothing. */
export function forgetExplicitSession(sessionId: string): void {
  explicitHolds.delete(sessionId);
}

export function isExplicitSession(sessionId: string): boolean {
  return explicitHolds.has(sessionId);
}

export function isHeldByUi(sessionId: string): boolean {
  return isExplicitSession(sessionId) || hasLiveSubscriber(sessionId) || hasTranscriptMemoryPin(sessionId);
}

/** Only live sessions go: one that has ended may merely have left the list. */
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
 * @param heldWhenAsked the store's sessions at the moment when the machine was asked: one that came later may have begun
 * after the machine had made its list
 */
export function pruneSessionsMissingFromList(
  sync: Parameters<typeof forgetSession>[0],
  machineId: string,
  listedIds: ReadonlySet<string>,
  heldWhenAsked: StorageState['sessions'],
): void {
  const staleIds = staleSessionIdsToPrune(
    storage.getState().sessions.values(),
    machineId,
    listedIds,
    (id) => heldWhenAsked.has(id) && sessionVisibilityGuard.accepts(id) && !isHeldByUi(id),
  );
  for (const id of staleIds) forgetSession(sync, id);
}
