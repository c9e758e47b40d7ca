/** The conversations that were looked for and found to be deleted, since the app was started. */
import { create } from 'zustand';
import { withEntry, withoutEntry } from '@/utils/mapEntries';

export const useGoneSessionsStore = create<{ gone: ReadonlyMap<string, true> }>()(() => ({
  gone: new Map(),
}));

export function markSessionGone(sessionId: string): void {
  useGoneSessionsStore.setState(({ gone }) =>
    gone.has(sessionId) ? {} : { gone: withEntry(gone, sessionId, true) },
  );
}

export function clearSessionGone(sessionId: string): void {
  useGoneSessionsStore.setState(({ gone }) => ({ gone: withoutEntry(gone, sessionId) }));
}

export function useGoneSessions(): ReadonlyMap<string, true> {
  return useGoneSessionsStore(({ gone }) => gone);
}
