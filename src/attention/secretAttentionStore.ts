/** Which secret requests are on screen or were announced, and whose field takes the focus next. */
import { useEffect } from 'react';
import { createStore } from 'zustand';
import { loadAnnouncedSecretPrompts, saveAnnouncedSecretPrompts } from '@/sync/settings/persistence';
import { withCount } from '@/utils/mapEntries';
import type { PendingFocus } from './secretNotices';

type SecretAttention = {
  /** How many views show each request: it needs no notice of its own then. */
  visibleRequests: ReadonlyMap<string, number>;
  /** Notice keys of prompts that were announced or seen. They are stored, so that a restart announces nothing twice. */
  announced: ReadonlySet<string>;
  pendingFocus: PendingFocus | null;
  showRequest(requestId: string): void;
  hideRequest(requestId: string): void;
  markAnnounced(keys: readonly string[]): void;
  retainAnnounced(keys: ReadonlySet<string>): void;
  forgetAnnounced(keys: readonly string[]): void;
  requestFocus(prompt: Omit<PendingFocus, 'at'>): void;
  consumeFocus(): void;
};

export const secretAttentionStore = createStore<SecretAttention>()((set, get) => {
  const count = (requestId: string, change: 1 | -1) =>
    set(({ visibleRequests }) => ({ visibleRequests: withCount(visibleRequests, requestId, change) }));
  const keepAnnounced = (keys: readonly string[]) => {
    const announced = new Set(keys);
    if (announced.size === get().announced.size) return;
    set({ announced });
    saveAnnouncedSecretPrompts([...announced]);
  };
  return {
    visibleRequests: new Map(),
    announced: new Set(loadAnnouncedSecretPrompts()),
    pendingFocus: null,
    showRequest: (requestId) => count(requestId, 1),
    hideRequest: (requestId) => count(requestId, -1),
    markAnnounced: (keys) => keepAnnounced([...get().announced, ...keys]),
    retainAnnounced: (keys) => keepAnnounced([...get().announced].filter((key) => keys.has(key))),
    forgetAnnounced: (keys) => keepAnnounced([...get().announced].filter((key) => !keys.includes(key))),
    requestFocus: (prompt) => set({ pendingFocus: { ...prompt, at: Date.now() } }),
    consumeFocus: () => set({ pendingFocus: null }),
  };
});

export function useSecretRequestVisible(requestId: string | null, enabled: boolean): void {
  useEffect(() => {
    if (!requestId || !enabled) return;
    secretAttentionStore.getState().showRequest(requestId);
    return () => secretAttentionStore.getState().hideRequest(requestId);
  }, [requestId, enabled]);
}
