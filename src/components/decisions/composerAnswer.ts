/** Answers a quoted card, or one of its questions, with what was typed into the composer. */
import { answerFailureText } from '@/attention/answerFailure';
import { isRequestGoneError } from '@/attention/cardProtocol';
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
import { cancelSecretPrompt, refreshSecretPrompts } from '@/attention/secretPromptOperations';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { dismissUserQuestion, refreshUserQuestions } from '@/attention/userQuestionOperations';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { sessionDeny } from '@/sync/ops/interactions';
import { withLookUp } from '@/sync/ops/withLookUp';
import { storage } from '@/sync/store/storage';
import { answeringViewFor, pendingPermissionId } from './answeringView';
import {
  type AnsweringTarget,
  type LiveRequestKind,
  resumeAnswering,
  useInlineChoiceComposerStore,
} from './inlineChoiceComposerStore';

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
 * message. Null when nothing is quoted. Rejects when the answer may not have arrived: the composer then shows why, and goes
 * on answering.
 */
export function releaseComposerBlockers(sessionId: string, reply: string): Promise<boolean> | null {
  const target = useInlineChoiceComposerStore.getState().answering.get(sessionId);
  if (!target) return null;
  if (target.questionId) return answerChoiceFromComposer(sessionId, reply);
  if (target.live) return answerInWords(sessionId, target, target.live, reply);
  useInlineChoiceComposerStore.getState().stopAnswering(sessionId);
  const card = answeringViewFor(target, useDecisionDockStore.getState().cards, Date.now())?.card;
  return card ? answerQuotedCard(card.id, reply, sessionId) : Promise.resolve(false);
}

/** The composer shows the request until the agent has the answer, and then why it may not have got it. */
async function answerInWords(
  sessionId: string,
  target: AnsweringTarget,
  kind: LiveRequestKind,
  reply: string,
): Promise<boolean> {
  const stop = () => {
    const { answering, stopAnswering } = useInlineChoiceComposerStore.getState();
    // The user may have begun to answer something else.
    if (answering.get(sessionId) === target) stopAnswering(sessionId);
  };
  try {
    return await answerLiveRequest(sessionId, kind, target.cardId, reply).finally(stop);
  } catch (error) {
    if (isRequestGoneError(error)) return false;
    resumeAnswering(sessionId, { ...target, failure: answerFailureText(error) });
    throw error;
  }
}

function isDenied(sessionId: string, requestId: string): boolean {
  const { completedRequests } = storage.getState().sessions.get(sessionId)?.agentState ?? {};
  return completedRequests?.[requestId]?.status === 'denied';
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
    case 'permission': {
      const deny = async () => {
        if (pendingPermissionId(sessionId) !== requestId) return false;
        await sessionDeny(sessionId, requestId, undefined, undefined, 'denied', reply);
        return true;
      };
      return withLookUp(deny, async () => isDenied(sessionId, requestId));
    }
    case 'question': {
      const open = () => userQuestionStore.getState().questions.find(isRequested);
      const question = open();
      if (!question) return false;
      const dismiss = () => dismissUserQuestion(question, 'replied in chat', reply).then(() => true);
      return withLookUp(dismiss, () => refreshUserQuestions().then(() => !open()));
    }
    case 'secret': {
      const open = () => secretPromptStore.getState().prompts.find(isRequested);
      const prompt = open();
      if (!prompt) return false;
      // Declining a durable request can't carry the words: the agent gets them as a message.
      const words = prompt.durableRequest ? undefined : reply;
      const decline = () => cancelSecretPrompt(prompt, words).then(() => true);
      await withLookUp(decline, () => refreshSecretPrompts().then(() => !open()));
      return !prompt.durableRequest;
    }
  }
}
