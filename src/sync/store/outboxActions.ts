/** Store actions for each session's outgoing messages and for the files that its agents made. */
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { recordArtifactCall } from '../transcript/records/recordReaders';
import type { OutboxActions, StorageGet, StorageSet } from './actionTypes';
import { EMPTY_ARTIFACT_CALLS } from './emptyRecords';
import type { SessionArtifact } from './types';

export function createOutboxActions(set: StorageSet, get: StorageGet): OutboxActions {
  return {
    applySubmissions: (sessionId, submissions) => {
      const { sessionSubmissions: current } = get();
      // An empty list removes the session's key instead of storing an empty array. Clearing a
      // session that has no entry thus compares undefined with undefined below and notifies
      // nobody.
      const next =
        submissions.length > 0
          ? withEntry(current, sessionId, submissions)
          : withoutEntry(current, sessionId);
      if (next.get(sessionId) !== current.get(sessionId)) set({ sessionSubmissions: next });
    },

    recordSessionArtifactCall: (sessionId, artifact) =>
      get().recordSessionArtifactCalls(sessionId, [artifact]),
    recordSessionArtifactCalls: (sessionId, artifacts) => {
      const { sessionArtifactCalls } = get();
      const current = sessionArtifactCalls.get(sessionId) ?? EMPTY_ARTIFACT_CALLS;
      // The fold starts from the stored record or the shared empty one. When it ends with that
      // same object, set is skipped and no subscriber is woken.
      const calls = artifacts.reduce(recordArtifactCall, current);
      if (calls !== current) set({ sessionArtifactCalls: withEntry(sessionArtifactCalls, sessionId, calls) });
    },

    applySessionArtifacts: (sessionId, artifacts) =>
      set(({ sessionArtifacts }) => ({
        sessionArtifacts: withEntry(sessionArtifacts, sessionId, latestArtifacts(sessionId, artifacts)),
      })),
  };
}

/** The newest record of each artifact, the oldest first. */
function latestArtifacts(sessionId: string, artifacts: readonly SessionArtifact[]): SessionArtifact[] {
  const latest = new Map<string, SessionArtifact>();
  for (const artifact of artifacts) {
    const known = latest.get(artifact.id);
    // With >= a record with an equal time replaces the one before it: of two at 3, the later in
    // the list stays.
    const isNewest = !known || artifact.updatedAtMs >= known.updatedAtMs;
    if (artifact.sessionId === sessionId && isNewest) latest.set(artifact.id, artifact);
  }
  // Ids are unique here, being the map's keys, so the order of equal times is fixed: x at 5 comes
  // before z at 5, whichever was listed first.
  return [...latest.values()].sort((a, b) => a.updatedAtMs - b.updatedAtMs || (a.id < b.id ? -1 : 1));
}
