/** Which secret requests the user has before them, and whose field is to take the focus. Today no screen shows their fields. */
import { useEffect } from 'react';
import { createStore } from 'zustand';
import { withCount } from '@/utils/mapEntries';

type PromptRef = { machineId: string | null; requestId: string | null; promptId: string };

type SecretAttention = {
  /** How many views show each request: it needs no notice of its own then. */
  visibleRequests: ReadonlyMap<string, number>;
  pendingFocus: (PromptRef & { at: number }) | null;
  /** Gives the function that hides it again. */
  showRequest(requestId: string): () => void;
  requestFocus(prompt: PromptRef): void;
};

export const secretAttentionStore = createStore<SecretAttention>()((set) => {
  const count = (requestId: string, change: 1 | -1) =>
    set(({ visibleRequests }) => ({ visibleRequests: withCount(visibleRequests, requestId, change) }));
  return {
    visibleRequests: new Map(),
    pendingFocus: null,
    showRequest: (requestId) => {
      count(requestId, 1);
      return () => count(requestId, -1);
    },
    requestFocus: (prompt) => set({ pendingFocus: { ...prompt, at: Date.now() } }),
  };
});

export function useSecretRequestVisible(requestId: string | null, enabled: boolean): void {
  useEffect(() => {
    if (requestId && enabled) return secretAttentionStore.getState().showRequest(requestId);
  }, [requestId, enabled]);
}
