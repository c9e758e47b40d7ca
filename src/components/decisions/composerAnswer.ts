/** Answers a quoted card, or one of its questions, with what was typed into the composer. */
import { questionFromCard } from '@/attention/cardQuestions';
import { answerQuotedCard, submitCardReply } from '@/attention/cardReplies';
import type { CardAnswer, DecisionCard } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import {
  emptyInlineDraft,
  type InlineChoiceDrafts,
  inlineAnswerFor,
  toggleInlineOther,
} from '@/attention/inlineChoice';
import { answeringViewFor } from './answeringView';
import { useInlineChoiceComposerStore } from './inlineChoiceComposerStore';

/** The payload is null while other questions of the card are unanswered. */
export function planComposerAnswer(
  card: DecisionCard,
  before: InlineChoiceDrafts | undefined,
  questionId: string,
  text: string,
): { drafts: InlineChoiceDrafts; payload: CardAnswer | null } | null {
  const questions = questionFromCard(card)?.questions ?? [];
  const question = questions.find(({ id }) => id === questionId);
  const other = text.trim();
  if (!question || !other) return null;
  const draft = before?.get(questionId) ?? emptyInlineDraft();
  const opened = draft.otherOpen ? draft : toggleInlineOther(question, draft);
  const drafts = new Map(before).set(questionId, { ...opened, other });
  return { drafts, payload: inlineAnswerFor(questions, drafts) };
}

/** True when the text was used as the answer to one question, also if sending it failed: its bubble tells that. */
export async function answerChoiceFromComposer(sessionId: string, text: string): Promise<boolean> {
  const { answering, drafts, setDrafts, stopAnswering } = useInlineChoiceComposerStore.getState();
  const target = answering.get(sessionId);
  if (!target?.questionId || target.live) return false;

  const card = answeringViewFor(target, useDecisionDockStore.getState().cards, Date.now())?.card;
  if (!card) {
    stopAnswering(sessionId);
    return false;
  }
  const plan = planComposerAnswer(card, drafts.get(card.id), target.questionId, text);
  if (!plan) return false;
  setDrafts(card.id, plan.drafts);
  stopAnswering(sessionId);
  if (plan.payload) await submitCardReply(card, sessionId, text, plan.payload);
  return true;
}

/** False when the text answers nothing that the composer quotes, and should go out as an ordinary message. */
export async function answerFromComposer(sessionId: string, text: string): Promise<boolean> {
  const { answering, stopAnswering } = useInlineChoiceComposerStore.getState();
  const target = answering.get(sessionId);
  if (!target) return false;
  if (target.questionId) return answerChoiceFromComposer(sessionId, text);
  stopAnswering(sessionId);
  const card = answeringViewFor(target, useDecisionDockStore.getState().cards, Date.now())?.card;
  return card ? answerQuotedCard(card.id, text) : false;
}
