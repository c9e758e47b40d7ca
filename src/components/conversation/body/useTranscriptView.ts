import { useEffect, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useVisibleContinuation } from '@/sync/personas/continuation';
import { getThreadSurfaceKind } from '@/sync/session/threadSurface';
import { useIsMachineOnline } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import {
  placeholderOf,
  shouldReloadAfterOnline,
  type TranscriptPlaceholderKind,
} from '@/sync/transcript/loadRules/transcriptPlaceholderKind';

const BRANCHED_KINDS: ReadonlySet<string> = new Set(['fork_thread', 'side_chat']);

/** The area above the composer: the list of messages, or a placeholder if there are none. */
export type TranscriptView = {
  shows: 'list' | TranscriptPlaceholderKind;
  hasMessages: boolean;
  relayError: string | null;
  /** Nothing can be sent or loaded, which the page already says. */
  isOffline: boolean;
  /** The earlier conversations that this one continues. */
  continuation: ReturnType<typeof useVisibleContinuation>;
  /** Set for a conversation that branches off another one. */
  lineage: NonNullable<Session['projection']>['lineage'] | null;
  reload: () => Promise<unknown>;
};

export function useTranscriptView(session: Session, isReadOnly: boolean): TranscriptView {
  const { id } = session;
  const { hasMessages, ...state } = useStorage(
    useShallow(({ sessionMessages }) => {
      const transcript = sessionMessages.get(id);
      return {
        // The newest page may contain nothing visible, and only the list can load older ones.
        hasMessages:
          !!transcript &&
          (transcript.messages.length > 0 || (transcript.hasOlderMessages && !transcript.isCachePlaceholder)),
        isLoaded: transcript?.isLoaded ?? false,
        isSyncing: transcript?.isSyncing ?? false,
        relayError: transcript?.relayError ?? null,
      };
    }),
  );
  const { isSyncing } = state;
  const continuation = useVisibleContinuation(id);
  const surface = getThreadSurfaceKind(session);
  const lineage = BRANCHED_KINDS.has(surface) ? (session.projection?.lineage ?? null) : null;
  const machineId = session.metadata?.machineId ?? '';
  const isOnline = useIsMachineOnline(machineId);
  // This applies even before a load fails, and whatever its error would be.
  const relayError =
    isOnline === false && state.relayError !== 'session_not_found' ? 'machine_offline' : state.relayError;

  const offline = isReadOnly || isOnline === false;
  const wasOffline = useRef(offline);
  useEffect(() => {
    const state = { wasOffline: wasOffline.current, offline, isSyncing, relayError };
    if (shouldReloadAfterOnline(state)) void sync.refreshTranscript(id);
    if (offline || !isSyncing) wasOffline.current = offline;
  }, [id, offline, isSyncing, relayError]);

  const hasList =
    hasMessages || !!lineage?.parentThreadId || continuation.stitched.length + continuation.folded.length > 0;
  return {
    shows: hasList
      ? 'list'
      : placeholderOf({ ...state, relayError, isReadOnly, isMachineOnline: isOnline === true }),
    hasMessages,
    relayError,
    isOffline: isReadOnly && !isOnline,
    continuation,
    lineage,
    reload: () => sync.refreshTranscript(id),
  };
}
