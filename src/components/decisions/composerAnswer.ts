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
import { cancelSecretPrompt } from '@/attention/secretPromptOperations';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { dismissUserQuestion } from '@/attention/userQuestionOperations';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { sessionDeny } from '@/sync/ops/interactions';
import { answeringViewFor, pendingPermissionId } from './answeringView';
import { type LiveRequestKind, useInlineChoiceComposerStore } from './inlineChoiceComposerStore';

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

/** True when the text was used as the answer to one question. A failure to send it shows at its bubble. */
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
  if (plan.payload) await submitCardReply(card, sessionId, text, plan.payload, target.questionId);
  return true;
}

/**
 * Answers the request that the composer quotes. False when the words are no answer and should go out as an ordinary
 * message. Null when nothing is quoted.
 */
export function releaseComposerBlockers(sessionId: string, reply: string): Promise<boolean> | null {
  const { answering, stopAnswering } = useInlineChoiceComposerStore.getState();
  const target = answering.get(sessionId);
  if (!target) return null;
  if (target.questionId) return answerChoiceFromComposer(sessionId, reply);
  stopAnswering(sessionId);
  if (target.live) return answerLiveRequest(sessionId, target.live, target.cardId, reply);
  const card = answeringViewFor(target, useDecisionDockStore.getState().cards, Date.now())?.card;
  return card ? answerQuotedCard(card.id, reply, sessionId) : Promise.resolve(false);
}

/** Declines the request, as every answer in words does. Fails when the machine can't be reached. */
async function answerLiveRequest(
  sessionId: string,
  kind: LiveRequestKind,
  requestId: string,
  reply: string,
): Promise<boolean> {
  const isRequested = (request: { id: string; sessionId: string | null }) =>
    request.id === requestId && request.sessionId === sessionId;
  switch (kind) {
    case 'permission':
      if (pendingPermissionId(sessionId) !== requestId) return false;
      await sessionDeny(sessionId, requestId, undefined, undefined, 'denied', reply);
      return true;
    case 'question': {
      const question = userQuestionStore.getState().questions.find(isRequested);
      if (question) await dismissUserQuestion(question, 'replied in chat', reply);
      return !!question;
    }
    case 'secret': {
      const prompt = secretPromptStore.getState().prompts.find(isRequested);
      if (!prompt) return false;
      // Declining a durable request can't carry the words: the agent gets them as a message.
      await cancelSecretPrompt(prompt, prompt.durableRequest ? undefined : reply);
      return !prompt.durableRequest;
    }
  }
}
