/** The secret prompt whose field is to take the focus when it shows. Today no screen shows such prompts. */
import { createStore } from 'zustand';

type PromptRef = { machineId: string | null; requestId: string | null; promptId: string };

export const secretAttentionStore = createStore<{
  pendingFocus: (PromptRef & { at: number }) | null;
  requestFocus(prompt: PromptRef): void;
}>()((set) => ({
  pendingFocus: null,
  requestFocus: (prompt) => set({ pendingFocus: { ...prompt, at: Date.now() } }),
}));
