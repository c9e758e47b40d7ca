/** Saves the plan and the artifacts that each session shows, for the first paint after a restart. */
import { whenIdle } from '@/utils/whenIdle';
import { saveMobileProjection } from '../cache/displayProjections';
import { storage } from '../store/storage';
import type { SessionArtifact, StorageState } from '../store/types';
import type { LivePlan } from '../transcript/reducer/reducerTypes';

type Display = { plan?: LivePlan; artifacts?: readonly SessionArtifact[] };

/** What was saved last for each session. */
export type PersistedDisplays = ReadonlyMap<string, Display>;

/** All changes between two idle moments are saved at once. Returns the function that ends the watch. */
export function watchDisplayChanges(): () => void {
  let persisted: PersistedDisplays = new Map();
  const persist = () => {
    persisted = persistDisplayChanges(persisted, storage.getState());
  };
  return storage.subscribe((state, previous) => {
    const isSame =
      state.sessionMessages === previous.sessionMessages &&
      state.sessionArtifacts === previous.sessionArtifacts;
    if (!isSame) whenIdle(persist, { key: 'display-projection-persist' });
  });
}

/**
 * Compares with what was saved and not with an earlier state of the store: a transcript's reducer mutates its state in
 * place, so that every state of the store has the newest plan.
 */
export function persistDisplayChanges(
  persisted: PersistedDisplays,
  current: Pick<StorageState, 'sessions' | 'sessionMessages' | 'sessionArtifacts'>,
): PersistedDisplays {
  const { sessions, sessionMessages, sessionArtifacts } = current;
  const next = new Map(persisted);
  for (const id of new Set([...sessionMessages.keys(), ...sessionArtifacts.keys()])) {
    const saved = persisted.get(id);
    // An evicted transcript has lost its plan in memory, but the saved one is still valid.
    const plan = sessionMessages.get(id)?.reducerState.latestTodos ?? saved?.plan;
    const artifacts = sessionArtifacts.get(id);
    const machineId = sessions.get(id)?.metadata?.machineId;
    if (!machineId || (plan === saved?.plan && artifacts === saved?.artifacts)) continue;
    saveMobileProjection(machineId, id, { plan: plan ?? null, artifacts: [...(artifacts ?? [])] });
    next.set(id, { plan, artifacts });
  }
  return next;
}
