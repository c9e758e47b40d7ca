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
  selectUnclaimedQuestions,
  type UserQuestion,
} from './userQuestion';
import { mergeListedRequests, withEnded, withoutRequest } from './waitingRequests';

/** `ended` holds the ids of those that ended lately: what is still on its way must not bring them back. */
type KnownQuestions = { questions: readonly UserQuestion[]; ended: readonly string[] };

export type UserQuestionState = KnownQuestions & {
  routing: AnswerRouting;
  /** How many views show each session's questions: those need no notice. */
  claims: ReadonlyMap<string, number>;
  /**
   * Takes the list of a machine. Questions of other machines stay, unless the id of this one isn't known.
   * @param before the state when the request was sent
   */
  setQuestions(listed: readonly UserQuestion[], machineId: string | null, before: KnownQuestions): void;
  applyEvent(action: string, question: UserQuestion | null): void;
  /** Removes a question that was answered or dismissed. */
  forget(questionId: string): void;
  /** Restores a question that could not be dismissed. */
  putBack(question: UserQuestion): void;
  prune(now: number): void;
  setRouting(routing: AnswerRouting): void;
  claim(sessionId: string): void;
  release(sessionId: string): void;
};

export const userQuestionStore = createStore<UserQuestionState>()((set) => {
  const change = (next: (current: KnownQuestions) => Partial<KnownQuestions>) =>
    set((state) => {
      const { questions, ended } = { ...state, ...next(state) };
      return questions === state.questions && ended === state.ended ? state : { questions, ended };
    });
  return {
    questions: [],
    ended: [],
    routing: { listTarget: 'local', localMachineId: null, hasLocalIpc: false },
    claims: new Map(),
    setQuestions: (listed, machineId, before) =>
      change(({ questions, ended }) => {
        const isElsewhere = ({ machineId: other }: UserQuestion) =>
          !!machineId && !!other && other !== machineId;
        const open = questions.filter((question) => !isElsewhere(question));
        const merged = mergeListedRequests(listed, { open, ended }, { ...before, open: before.questions });
        return { questions: [...questions.filter(isElsewhere), ...merged] };
      }),
    applyEvent: (action, question) =>
      change(({ questions, ended }) => {
        if (!question || (action === 'created' && ended.includes(question.id))) return {};
        const isOpen = action === 'created' || action === 'held';
        return {
          questions: reduceUserQuestionEvent(questions, action, question),
          ended: isOpen ? ended : withEnded(ended, question.id),
        };
      }),
    forget: (questionId) =>
      change(({ questions, ended }) => ({
        questions: withoutRequest(questions, questionId),
        ended: withEnded(ended, questionId),
      })),
    putBack: (question) =>
      change(({ questions, ended }) => ({
        questions: [...withoutRequest(questions, question.id), question],
        ended: ended.filter((id) => id !== question.id),
      })),
    prune: (now) => change(({ questions }) => ({ questions: pruneExpiredQuestions(questions, now) })),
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
