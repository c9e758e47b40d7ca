/** The questions of agents that wait for an answer, and which conversations show theirs. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { createStore } from 'zustand/vanilla';
import { withCount } from '@/utils/mapEntries';
import type { AnswerRouting } from './answerTarget';
import {
  pruneExpiredQuestions,
  reduceUserQuestionEvent,
  selectQuestionsForSession,
  selectUnclaimedQuestions,
  type UserQuestion,
} from './userQuestion';

export type UserQuestionState = {
  questions: readonly UserQuestion[];
  routing: AnswerRouting;
  /** How many views show each session's questions: those need no notice. */
  claims: ReadonlyMap<string, number>;
  /** As a machine lists them now. Those of other machines stay, unless it isn't known which one it is. */
  setQuestions(listed: readonly UserQuestion[], machineId?: string | null): void;
  applyEvent(action: string, question: UserQuestion | null): void;
  forget(questionId: string): void;
  prune(now: number): void;
  setRouting(routing: AnswerRouting): void;
  claim(sessionId: string): void;
  release(sessionId: string): void;
};

export const userQuestionStore = createStore<UserQuestionState>()((set) => {
  const change = (next: (questions: readonly UserQuestion[]) => readonly UserQuestion[]) =>
    set((state) => {
      const questions = next(state.questions);
      return questions === state.questions ? state : { questions };
    });
  return {
    questions: [],
    routing: { listTarget: 'local', localMachineId: null, hasLocalIpc: false },
    claims: new Map(),
    setQuestions: (listed, machineId) =>
      change((questions) => {
        const isElsewhere = ({ machineId: other }: UserQuestion) =>
          !!machineId && !!other && other !== machineId;
        return [...questions.filter(isElsewhere), ...listed];
      }),
    applyEvent: (action, question) =>
      change((questions) => reduceUserQuestionEvent(questions, action, question)),
    forget: (questionId) =>
      change((questions) => {
        const rest = questions.filter(({ id }) => id !== questionId);
        return rest.length === questions.length ? questions : rest;
      }),
    prune: (now) => change((questions) => pruneExpiredQuestions(questions, now)),
    setRouting: (routing) => set({ routing }),
    claim: (sessionId) => set(({ claims }) => ({ claims: withCount(claims, sessionId, 1) })),
    release: (sessionId) => set(({ claims }) => ({ claims: withCount(claims, sessionId, -1) })),
  };
});

/** The questions that no view shows. */
export function useUnclaimedUserQuestions(): readonly UserQuestion[] {
  return useStore(
    userQuestionStore,
    useShallow(({ questions, claims }) => selectUnclaimedQuestions(questions, claims)),
  );
}

/** While mounted and enabled, the calling view shows the session's questions. */
export function useUserQuestionClaim(sessionId: string | null | undefined, enabled: boolean): void {
  useEffect(() => {
    if (!sessionId || !enabled) return;
    userQuestionStore.getState().claim(sessionId);
    return () => userQuestionStore.getState().release(sessionId);
  }, [sessionId, enabled]);
}

export function useUserQuestionsForSession(sessionId: string): readonly UserQuestion[] {
  return useStore(
    userQuestionStore,
    useShallow(({ questions }) => selectQuestionsForSession(questions, sessionId)),
  );
}
