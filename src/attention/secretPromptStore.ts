/** The secrets that agents wait for, and which conversations show theirs. */
import { useEffect } from 'react';
import { createStore } from 'zustand/vanilla';
import { withCount } from '@/utils/mapEntries';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { AnswerRouting } from './answerTarget';
import { secretAttentionStore } from './secretAttentionStore';
import { noticeKeyMachine, promptNoticeKey } from './secretNotices';
import { pruneExpired, reduceSecretPromptEvent, type SecretPrompt } from './secretPrompt';
import { mergeListedRequests, withEnded, withoutRequest } from './waitingRequests';

type Prompts = readonly SecretPrompt[];

/** `ended` holds the ids of those that ended lately: what is still on its way must not bring them back. */
type KnownPrompts = { prompts: Prompts; ended: readonly string[] };

type SecretPromptState = KnownPrompts & {
  /** The machines whose prompts have been listed since the start. Others may have some that aren't known here. */
  listedMachines: ReadonlySet<string>;
  routing: AnswerRouting;
  /** How many views show each session's prompts: those need no notice. */
  claims: ReadonlyMap<string, number>;
  /**
   * With a machine id the list covers only that machine: the prompts of others stay.
   * @param before the state when the request was sent
   */
  setPrompts(prompts: Prompts, machineId: string | null, before: KnownPrompts): void;
  noteListed(machineId: string): void;
  applyEvent(action: string, prompt: SecretPrompt | null): void;
  /** Removes a prompt that was answered or declined. */
  forget(promptId: string): void;
  prune(now: number): void;
  setRouting(routing: AnswerRouting): void;
  claim(sessionId: string): void;
  release(sessionId: string): void;
};

export const secretPromptStore = createStore<SecretPromptState>()((set, get) => {
  const change = (next: (current: KnownPrompts) => Partial<KnownPrompts>) =>
    set((state) => {
      const { prompts, ended } = { ...state, ...next(state) };
      return prompts === state.prompts && ended === state.ended ? state : { prompts, ended };
    });
  return {
    prompts: [],
    ended: [],
    listedMachines: new Set(),
    routing: { listTarget: 'local', localMachineId: null, hasLocalIpc: false },
    claims: new Map(),
    setPrompts(listed, machineId, before) {
      const isElsewhere = (machine: string | null) => !!machineId && !!machine && machine !== machineId;
      change(({ prompts, ended }) => {
        const own = prompts.filter((prompt) => !isElsewhere(prompt.machineId));
        const merged = mergeListedRequests(listed, { open: own, ended }, { ...before, open: before.prompts });
        const known = withKnownRecords(merged, own);
        if (known === own) return {};
        return { prompts: [...prompts.filter((prompt) => !own.includes(prompt)), ...known] };
      });
      // One that is no longer listed is announced again should it come back.
      const { announced, retainAnnounced } = secretAttentionStore.getState();
      const ofOthers = [...announced].filter((key) => isElsewhere(noticeKeyMachine(key)));
      retainAnnounced(new Set([...ofOthers, ...get().prompts.map(promptNoticeKey)]));
    },
    noteListed: (machineId) =>
      set((state) =>
        state.listedMachines.has(machineId)
          ? state
          : { listedMachines: new Set([...state.listedMachines, machineId]) },
      ),
    applyEvent(action, prompt) {
      if (prompt && action !== 'created') {
        secretAttentionStore.getState().forgetAnnounced([promptNoticeKey(prompt)]);
      }
      change(({ prompts, ended }) => {
        if (!prompt || (action === 'created' && ended.includes(prompt.id))) return {};
        return {
          prompts: reduceSecretPromptEvent(prompts, action, prompt),
          ended: action === 'created' ? ended : withEnded(ended, prompt.id),
        };
      });
    },
    forget: (promptId) =>
      change(({ prompts, ended }) => ({
        prompts: withoutRequest(prompts, promptId),
        ended: withEnded(ended, promptId),
      })),
    prune: (now) => change(({ prompts }) => ({ prompts: pruneExpired(prompts, now) })),
    setRouting: (routing) => set({ routing }),
    claim: (sessionId) => set(({ claims }) => ({ claims: withCount(claims, sessionId, 1) })),
    release: (sessionId) => set(({ claims }) => ({ claims: withCount(claims, sessionId, -1) })),
  };
});

/** While mounted and enabled, the calling view shows the session's prompts. */
export function useSecretPromptClaim(sessionId: string | null | undefined, enabled: boolean): void {
  useEffect(() => {
    if (!sessionId || !enabled) return;
    secretPromptStore.getState().claim(sessionId);
    return () => secretPromptStore.getState().release(sessionId);
  }, [sessionId, enabled]);
}

/** Keeps unchanged records, and the whole list if nothing has changed: each refresh parses all of them again. */
function withKnownRecords(listed: Prompts, current: Prompts): Prompts {
  const prompts = listed.map((prompt) => current.find((known) => plainDataEqual(known, prompt)) ?? prompt);
  const isSame =
    prompts.length === current.length && prompts.every((prompt, index) => prompt === current[index]);
  return isSame ? current : prompts;
}
