/** Whether a conversation shows as a persona's chat or as the full transcript. */
import { createContext, use, useSyncExternalStore } from 'react';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';
import { belongsToWobbaHierarchy } from '@/sync/session/conversationLineage';
import { type DisplayMode, resolveDisplayMode } from '@/sync/session/displayMode';
import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { rememberEach } from '@/utils/remember';

/** Set around a conversation that is shown inside the persona shell. */
export const WobbaShellContext = createContext(false);

/** Any `wobbaName` but undefined, even an empty one, means that the conversation is shown under a persona. */
export function useConversationDisplayMode(sessionId: string, wobbaName?: string | null): DisplayMode {
  const underPersona = use(WobbaShellContext) || wobbaName !== undefined;
  const read = () => displayModeOf(sessionId, underPersona);
  return useSyncExternalStore(subscribeToBothStores, read, read);
}

export function useIsCompactDisplay(sessionId: string, wobbaName?: string | null): boolean {
  return useConversationDisplayMode(sessionId, wobbaName) === 'compact';
}

function displayModeOf(sessionId: string, underPersona: boolean): DisplayMode {
  const { sessions } = storage.getState();
  const session = sessions.get(sessionId);
  return resolveDisplayMode({
    override: session?.metadata?.displayMode,
    agentKind: session?.metadata?.agentKind,
    wobbaId: session?.wobbaId ?? session?.metadata?.wobbaId,
    belongsToWobba: underPersona || personaFamily(sessions)(useWobbaStore.getState())(sessionId),
  });
}

/** Every row of a chat calls this at every write to a store, so the search through parents and personas is cached. */
const personaFamily = rememberEach((sessionsById: StorageState['sessions']) =>
  rememberEach(({ wobbas, threadsByWobba }: WobbaStoreState) => {
    const known = new Map<string, boolean>();
    return (sessionId: string) => {
      const belongs =
        known.get(sessionId) ?? belongsToWobbaHierarchy({ sessionId, wobbas, threadsByWobba, sessionsById });
      known.set(sessionId, belongs);
      return belongs;
    };
  }),
);

function subscribeToBothStores(listener: () => void): () => void {
  const ends = [storage.subscribe(listener), useWobbaStore.subscribe(listener)];
  return () => {
    for (const end of ends) end();
  };
}
