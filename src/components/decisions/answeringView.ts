/** What the composer shows as being answered, for as long as it still can be. */

import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { questionFromCard } from '@/attention/cardQuestions';
import { decisionTitleFor } from '@/attention/cardTitles';
import { type DecisionCard, isEffectivelyExpired } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { storage, useStorage } from '@/sync/store/storage';
import { type AnsweringTarget, useInlineChoiceComposerStore } from './inlineChoiceComposerStore';

/** What typed words do to the request. They only answer it if it is a single question of a card. */
export type TypedReplyMeaning = 'answers' | 'declines' | 'declinesSecret';

export type AnsweringView = {
  target: AnsweringTarget;
  /** Null for a live request. */
  card: DecisionCard | null;
  /**
   * For a live request this is its trimmed label, or its id if the label is missing or blank.
   */
  question: string;
  meaning: TypedReplyMeaning;
};

/**
 * The requests still open in one conversation, by kind. Permission holds one id at most, as the
 * conversation shows one such request at a time.
 */
export type LiveRequestIds = {
  permission: string | null;
  questions: readonly string[];
  secrets: readonly string[];
};

/**
 * A missing card is refused too: its status reads as undefined, which isn't 'pending'.
 */
export function cardAcceptsAnswer(card: DecisionCard | null | undefined, now: number): boolean {
  return card?.status === 'pending' && !isEffectivelyExpired(card, now);
}

/**
 * Null means that nothing can be answered any more. A live target is settled first, since its
 * cardId is the id of a request and would match no card.
 */
export function answeringViewFor(
  target: AnsweringTarget | null | undefined,
  cards: readonly DecisionCard[],
  now: number,
  live?: LiveRequestIds,
): AnsweringView | null {
  if (!target) return null;
  if (target.live) {
    // The single permission is wrapped in a list so that the three kinds can be looked up alike.
    // With no permission the list is [null], which matches no id. A caller that passes no live ids
    // skips this check.
    const open = live && { permission: [live.permission], question: live.questions, secret: live.secrets };
    if (open && !open[target.live].includes(target.cardId)) return null;
    const meaning = target.live === 'secret' ? 'declinesSecret' : 'declines';
    return { target, card: null, question: target.label?.trim() || target.cardId, meaning };
  }
  const card = cards.find(({ id }) => id === target.cardId);
  if (!card || !cardAcceptsAnswer(card, now)) return null;
  // Without a question id the whole card is quoted, and words can only decline it.
  if (!target.questionId) {
    const meaning = card.kind === 'secret' ? 'declinesSecret' : 'declines';
    return { target, card, question: decisionTitleFor(card), meaning };
  }
  // The card may still be pending and yet not have this question, which also ends the view.
  const item = questionFromCard(card)?.questions.find(({ id }) => id === target.questionId);
  return item ? { target, card, question: item.question, meaning: 'answers' } : null;
}

export function useAnsweringView(sessionId: string): AnsweringView | null {
  const target = useInlineChoiceComposerStore((state) => state.answering.get(sessionId));
  const permission = useStorage(() => pendingPermissionId(sessionId));
  const questions = useStore(userQuestionStore, ({ questions }) => questions);
  const secrets = useStore(secretPromptStore, ({ prompts }) => prompts);
  // Returning an empty list from flatMap drops the requests of other conversations.
  const idsHere = (requests: readonly { id: string; sessionId: string | null }[]) =>
    requests.flatMap((request) => (request.sessionId === sessionId ? request.id : []));
  const live = { permission, questions: idsHere(questions), secrets: idsHere(secrets) };
  // Each run builds a new view object. The shallow comparison keeps the earlier one while its
  // fields are the same, so the selector's result stays stable between renders.
  return useDecisionDockStore(useShallow(({ cards }) => answeringViewFor(target, cards, Date.now(), live)));
}

/** Of the requests that wait for permission, the one that the conversation shows. */
export function pendingPermissionId(sessionId: string): string | null {
  const { agentState } = storage.getState().sessions.get(sessionId) ?? {};
  // The first key wins: requests { p1, p2 } give p1. An unknown session or an empty record gives
  // null.
  return Object.keys(agentState?.requests ?? {})[0] ?? null;
}
