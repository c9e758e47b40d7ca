/**
 * Drafts of the answers to open questions. They outlive the forms, which close whenever the user looks at something
 * else, and a reload.
 */
import { create } from 'zustand';
import type { UserQuestionDrafts } from '@/attention/userQuestion';
import { loadBegunAnswers, saveBegunAnswers } from '@/sync/settings/persistence';
import { changedKeys, withEntry, withoutEntry } from '@/utils/mapEntries';

/** By the id of the question, or of the card that asks. */
export const useQuestionDraftStore = create<ReadonlyMap<string, UserQuestionDrafts>>(() =>
  loadBegunAnswers('page'),
);
useQuestionDraftStore.subscribe((drafts, before) => {
  for (const id of changedKeys(drafts, before)) saveBegunAnswers('page', id, drafts.get(id));
});

export const NO_DRAFTS: UserQuestionDrafts = new Map();

/** Why the last answer to a question did not reach its agent, by the question's id. */
export const useAnswerFailureStore = create<ReadonlyMap<string, string>>(() => new Map());

export function keepQuestionDrafts(id: string, drafts: UserQuestionDrafts): void {
  useQuestionDraftStore.setState((stored) => withEntry(stored, id, drafts), true);
}

export function keepAnswerFailure(questionId: string, failure: string | null): void {
  useAnswerFailureStore.setState(
    (failures) =>
      failure === null ? withoutEntry(failures, questionId) : withEntry(failures, questionId, failure),
    true,
  );
}
