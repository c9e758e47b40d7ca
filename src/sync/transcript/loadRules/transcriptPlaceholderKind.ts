/** Decides what replaces a transcript without messages. */

export type TranscriptPlaceholderKind = 'loading' | 'offline' | 'error' | 'empty';

type TranscriptState = { offline: boolean; isSyncing: boolean; relayError: string | null };

export function transcriptPlaceholderKind({
  offline,
  isSyncing,
  relayError,
  isLoaded,
}: TranscriptState & { isLoaded: boolean }): TranscriptPlaceholderKind {
  if (offline) return 'offline';
  if (isSyncing) return 'loading';
  if (isLoadFailure(relayError)) return 'error';
  return isLoaded ? 'empty' : 'loading';
}

/** A read-only conversation still loads like any other if its computer is online. */
export function placeholderOf({
  isReadOnly,
  isMachineOnline,
  ...state
}: {
  isReadOnly: boolean;
  isMachineOnline: boolean;
  isLoaded: boolean;
  isSyncing: boolean;
  relayError: string | null;
}): TranscriptPlaceholderKind {
  const whenWritable = transcriptPlaceholderKind({ ...state, offline: false });
  if (!isReadOnly || (isMachineOnline && whenWritable !== 'empty')) return whenWritable;
  return transcriptPlaceholderKind({ ...state, offline: true });
}

export function shouldReloadAfterOnline(state: TranscriptState & { wasOffline: boolean }): boolean {
  return state.wasOffline && !state.offline && !state.isSyncing && isLoadFailure(state.relayError);
}

/** A deleted session is no load failure: its page shows that itself. */
export function isLoadFailure(relayError: string | null): boolean {
  return !!relayError && relayError !== 'session_not_found';
}
