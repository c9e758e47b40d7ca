/** Cancels the work for a transcript that a session no longer shows: it has another account, machine or parent now. */
import type { SyncMembers } from '../engine/syncMembers';
import type { StorageState } from '../store/types';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { canonicalReloadScope } from '../transcript/loadRules/requestScopes';
import type { MessageDetails } from './messageDetails';

type IdentityPorts = Pick<
  SyncMembers,
  'transcriptScopes' | 'transcriptCursor' | 'transcriptSyncRunner' | 'loadVisibleSessionMessages'
> & { clearHydrated: MessageDetails['clearHydrated'] };

/** Called for every change of the store. */
export function followTranscriptIdentity(
  sync: IdentityPorts,
  previous: StorageState,
  next: StorageState,
): void {
  if (next.profile.id !== previous.profile.id) {
    sync.transcriptScopes.invalidate();
    sync.clearHydrated();
    for (const sessionId of previous.sessions.keys()) sync.transcriptSyncRunner.forget(sessionId);
    return;
  }
  if (next.sessions === previous.sessions) return;
  for (const [sessionId, session] of previous.sessions) {
    const nextSession = next.sessions.get(sessionId);
    if (nextSession === session) continue;
    const scope = canonicalReloadScope(previous, sessionId);
    const nextScope = canonicalReloadScope(next, sessionId);
    if (nextScope === scope) continue;
    sync.transcriptScopes.invalidate(sessionId);
    sync.transcriptSyncRunner.forget(sessionId);
    // A revision says nothing on another machine.
    if (nextSession?.metadata?.machineId !== session.metadata?.machineId) {
      sync.transcriptCursor.forget(sessionId);
    }
    // When a session's first machine becomes known, `reportOpenedAgain` has the transcript loaded.
    if (scope === null || nextScope === null || !hasLiveSubscriber(sessionId)) continue;
    const wish = { force: true, preserveViewport: true, reason: 'identity-changed' };
    void sync.loadVisibleSessionMessages(sessionId, wish);
  }
}
