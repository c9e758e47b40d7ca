/** The secrets that agents wait for, and which conversations show theirs. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { createStore } from 'zustand/vanilla';
import { withCount } from '@/utils/mapEntries';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { AnswerRouting } from './answerTarget';
import { secretAttentionStore } from './secretAttentionStore';
import { noticeKeyMachine, promptNoticeKey } from './secretNotices';
import { pruneExpired, reduceSecretPromptEvent, type SecretPrompt } from './secretPrompt';

type Prompts = readonly SecretPrompt[];

type SecretPromptState = {
  prompts: Prompts;
  routing: AnswerRouting;
  /** How many views show each session's prompts: those need no notice. */
  claims: ReadonlyMap<string, number>;
  /** With a machine, the list tells only of its own prompts: those of other machines stay. */
  setPrompts(prompts: Prompts, machineId?: string | null): void;
  applyEvent(action: string, prompt: SecretPrompt | null): void;
  forget(promptId: string): void;
  prune(now: number): void;
  setRouting(routing: AnswerRouting): void;
  claim(sessionId: string): void;
  release(sessionId: string): void;
};

export const secretPromptStore = createStore<SecretPromptState>()((set) => {
  const change = (next: (prompts: Prompts) => Prompts) =>
    set((state) => {
      const prompts = next(state.prompts);
      return prompts === state.prompts ? state : { prompts };
    });
  return {
    prompts: [],
    routing: { listTarget: 'local', localMachineId: null, hasLocalIpc: false },
    claims: new Map(),
    setPrompts(listed, machineId = null) {
      const isElsewhere = (machine: string | null) => !!machineId && !!machine && machine !== machineId;
      // One that is no longer listed is announced again should it come back.
      const { announced, retainAnnounced } = secretAttentionStore.getState();
      const ofOthers = [...announced].filter((key) => isElsewhere(noticeKeyMachine(key)));
      retainAnnounced(new Set([...ofOthers, ...listed.map(promptNoticeKey)]));
      change((held) => {
        const replaced = held.filter((prompt) => !isElsewhere(prompt.machineId));
        const known = withKnownRecords(listed, replaced);
        return known === replaced ? held : [...held.filter((prompt) => !replaced.includes(prompt)), ...known];
      });
    },
    applyEvent(action, prompt) {
      if (prompt && action !== 'created') {
        secretAttentionStore.getState().forgetAnnounced(promptNoticeKey(prompt));
      }
      change((prompts) => reduceSecretPromptEvent(prompts, action, prompt));
    },
    forget: (promptId) =>
      change((prompts) => {
        const rest = prompts.filter(({ id }) => id !== promptId);
        return rest.length === prompts.length ? prompts : rest;
      }),
    prune: (now) => change((prompts) => pruneExpired(prompts, now)),
    setRouting: (routing) => set({ routing }),
    claim: (sessionId) => set(({ claims }) => ({ claims: withCount(claims, sessionId, 1) })),
    release: (sessionId) => set(({ claims }) => ({ claims: withCount(claims, sessionId, -1) })),
  };
});

/** In the order they were asked. */
export function useSecretPromptsForSession(sessionId: string): Prompts {
  return useStore(
    secretPromptStore,
    useShallow(({ prompts }) =>
      prompts
        .filter((prompt) => prompt.sessionId === sessionId && !prompt.embedded)
        .sort((a, b) => a.createdAt - b.createdAt),
    ),
  );
}

/** While mounted and enabled, the calling view shows the session's prompts. */
export function useSecretPromptClaim(sessionId: string | null | undefined, enabled: boolean): void {
  useEffect(() => {
    if (!sessionId || !enabled) return;
    secretPromptStore.getState().claim(sessionId);
    return () => secretPromptStore.getState().release(sessionId);
  }, [sessionId, enabled]);
}

/** The list that is held when nothing has changed: each refresh reads all records anew. */
function withKnownRecords(listed: Prompts, held: Prompts): Prompts {
  const prompts = listed.map((prompt) => held.find((known) => plainDataEqual(known, prompt)) ?? prompt);
  const isSame = prompts.length === held.length && prompts.every((prompt, index) => prompt === held[index]);
  return isSame ? held : prompts;
}
