/** What each conversation's composer is answering in place of sending a message, and the drafts of question cards. */
import { create } from 'zustand';
import type { InlineChoiceDrafts } from '@/attention/inlineChoice';
import {
  loadAnswering,
  loadBegunAnswers,
  saveAnswering,
  saveBegunAnswers,
} from '@/sync/settings/persistence';
import { isJsonObject } from '@/utils/json';
import { changedKeys, withEntry, withoutEntry } from '@/utils/mapEntries';

/** A request of a machine that has no cards. */
export type LiveRequestKind = 'permission' | 'question' | 'secret';

export type AnsweringTarget = {
  /** The card's id, or that of the live request. */
  cardId: string;
  /** Set when only one question of a question card is answered. */
  questionId?: string;
  live?: LiveRequestKind;
  /** What a live request asks. */
  label?: string;
  /** Why the agent may not have got the answer, which is still in the composer. */
  failure?: string;
};

const isAnsweringTarget = (stored: unknown): stored is AnsweringTarget =>
  isJsonObject(stored) && typeof stored.cardId === 'string';

type InlineChoiceComposerState = {
  /** By card id. They outlive the card's view, and the composer writes free answers into them. */
  drafts: ReadonlyMap<string, InlineChoiceDrafts>;
  answering: ReadonlyMap<string, AnsweringTarget>;
  /** The composer takes the focus whenever its session's number changes. */
  focusTick: ReadonlyMap<string, number>;
  setDrafts(cardId: string, drafts: InlineChoiceDrafts): void;
  startAnswering(sessionId: string, target: AnsweringTarget): void;
  stopAnswering(sessionId: string): void;
};

export const useInlineChoiceComposerStore = create<InlineChoiceComposerState>((set) => ({
  drafts: loadBegunAnswers('inline'),
  answering: new Map(Object.entries(loadAnswering(isAnsweringTarget))),
  focusTick: new Map(),
  setDrafts: (cardId, drafts) => set((state) => ({ drafts: withEntry(state.drafts, cardId, drafts) })),
  startAnswering: (sessionId, target) =>
    set(({ answering, focusTick }) => ({
      answering: withEntry(answering, sessionId, target),
      focusTick: withEntry(focusTick, sessionId, (focusTick.get(sessionId) ?? 0) + 1),
    })),
  stopAnswering: (sessionId) =>
    set((state) =>
      state.answering.has(sessionId) ? { answering: withoutEntry(state.answering, sessionId) } : state,
    ),
}));

// After a reload, the words in the composer would otherwise go out as a message, behind the request that they answer.
useInlineChoiceComposerStore.subscribe(({ answering, drafts }, before) => {
  for (const id of changedKeys(drafts, before.drafts)) saveBegunAnswers('inline', id, drafts.get(id));
  for (const id of changedKeys(answering, before.answering)) saveAnswering(id, answering.get(id));
});

export function quoteCard(sessionId: string, cardId: string): void {
  useInlineChoiceComposerStore.getState().startAnswering(sessionId, { cardId });
}

export function quoteLiveRequest(
  sessionId: string,
  live: LiveRequestKind,
  cardId: string,
  label: string,
): void {
  useInlineChoiceComposerStore.getState().startAnswering(sessionId, { cardId, live, label });
}

/** Restores the target after the words have returned to the composer, without moving the focus there. */
export function resumeAnswering(sessionId: string, target: AnsweringTarget): void {
  useInlineChoiceComposerStore.setState(({ answering }) =>
    answering.has(sessionId) ? {} : { answering: withEntry(answering, sessionId, target) },
  );
}

/** For words that have moved to another conversation's composer. A live request stays with its own conversation. */
export function moveAnswering(from: string, to: string): void {
  const { answering, stopAnswering } = useInlineChoiceComposerStore.getState();
  const target = answering.get(from);
  stopAnswering(from);
  if (target && !target.live) resumeAnswering(to, target);
}

/** Moves the focus into the composer, after words were put there for the user to continue. */
export function focusComposer(sessionId: string): void {
  useInlineChoiceComposerStore.setState(({ focusTick }) => ({
    focusTick: withEntry(focusTick, sessionId, (focusTick.get(sessionId) ?? 0) + 1),
  }));
}
