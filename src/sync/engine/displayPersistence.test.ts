/*
 * Runs `persistDisplayChanges` by hand against the real store, without the watcher and its idle
 * wait. Each call gets the map that the previous one returned, since that map is what decides
 * whether anything is written. The steps build on each other, so their order matters.
 */
import { expect, test } from 'vitest';
import { configureMobileCacheScope } from '../cache/cacheScope';
import { loadMobileProjection, saveMobileProjection } from '../cache/displayProjections';
import { createEmptySessionMessages } from '../store/emptyRecords';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { type PersistedDisplays, persistDisplayChanges } from './displayPersistence';

test('the plan of a session is saved when it changes, and survives the eviction of its transcript', () => {
  configureMobileCacheScope('https://server', 'ada');
  storage.getState().applySessions([sessionRow()]);
  const transcript = createEmptySessionMessages();
  storage.setState({ sessionMessages: new Map([['a', transcript]]) });
  const saved = () => loadMobileProjection('m', 'a')?.plan ?? null;
  const forget = () => saveMobileProjection('m', 'a', {});
  let persisted: PersistedDisplays = new Map();
  const persist = () => {
    persisted = persistDisplayChanges(persisted, storage.getState());
  };

  persist();
  expect(loadMobileProjection('m', 'a')).toBeNull();
  const plan = { todos: [], timestamp: 1 };
  // The reducer, too, mutates its state in place.
  transcript.reducerState.latestTodos = plan;
  persist();
  expect(saved()).toEqual(plan);

  // Emptying the saved projection makes a second write visible: the plan equals the one in
  // `persisted`, so nothing is written and the projection stays empty.
  forget();
  persist();
  expect(saved()).toBeNull();
  // The fresh transcript has no plan. The changed artifacts cause the write, and the plan comes
  // from `persisted`.
  storage.setState({ sessionMessages: new Map([['a', createEmptySessionMessages()]]) });
  storage
    .getState()
    .applySessionArtifacts('a', [{ id: 'f', sessionId: 'a', canonicalPath: '/f', updatedAtMs: 1 }]);
  persist();
  expect(loadMobileProjection('m', 'a')).toMatchObject({ plan, artifacts: [{ id: 'f' }] });
});
