/** What the user has filled in of questions that still wait. Their forms close whenever the user looks at something else. */
import { create } from 'zustand';
import type { UserQuestionDrafts } from '@/attention/userQuestion';
import { withEntry } from '@/utils/mapEntries';

/** By the id of the question, or of the card that asks. */
export const useQuestionDraftStore = create<ReadonlyMap<string, UserQuestionDrafts>>(() => new Map());

export const NO_DRAFTS: UserQuestionDrafts = new Map();

export function keepQuestionDrafts(id: string, drafts: UserQuestionDrafts): void {
  useQuestionDraftStore.setState((held) => withEntry(held, id, drafts), true);
}
