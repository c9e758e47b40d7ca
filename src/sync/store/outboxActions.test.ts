/*
 * Checks how applySessionArtifacts reduces a list of artifact records to what the store keeps for
 * one session.
 */
import { expect, test } from 'vitest';
import { createStorage } from './storage';

test('of each artifact the newest record stays, the oldest first; other sessions’ are left out', () => {
  const store = createStorage();
  const artifact = (id: string, updatedAtMs: number, canonicalPath = '', sessionId = 'a') => ({
    id,
    sessionId,
    canonicalPath,
    updatedAtMs,
  });
  // Of the two y records with time 3, the later in the list wins. x and z share time 5, so their
  // ids decide.
  store
    .getState()
    .applySessionArtifacts('a', [
      artifact('z', 5, 'new'),
      artifact('z', 4),
      artifact('y', 3, 'old'),
      artifact('y', 3, 'new'),
      artifact('x', 5, 'new'),
      artifact('w', 1, '', 'b'),
    ]);
  expect(store.getState().sessionArtifacts.get('a')).toEqual([
    artifact('y', 3, 'new'),
    artifact('x', 5, 'new'),
    artifact('z', 5, 'new'),
  ]);
});
