/**
 * An answer typed into the composer stands in the conversation like a message on its way, while it travels as an
 * operation on its card. Once it has landed the card shows it; if it fails, it stays there and can be tried again.
 */
import { pendingQueueSync } from '@/sync/outbox/pendingQueueSync';
import { composeOutboxMessage, type OutboxMessage } from '@/sync/submissions/outboxMessage';
import { sync } from '@/sync/sync';
import { failureText } from '@/utils/errorText';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { lostAnswerText } from './answerFailure';
import { cardReplyMessageId, replyAnswerFor, takesTypedReply } from './cardReplyPlan';
import { type CardAnswer, cardTitle, type DecisionCard } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import { answerCard } from './decisionLoads';
import { secretRequestFor } from './secretPrompt';
import { cancelSecretPrompt } from './secretPromptOperations';
import { secretPromptStore } from './secretPromptStore';

type Reply = {
  cardId: string;
  sessionId: string;
  message: OutboxMessage;
  /** Missing for a secret, whose card doesn't keep the words. */
  answer?: CardAnswer;
  /** Delivers the answer. Called again when the user retries after a failure. */
  land: () => Promise<void>;
};

const failedReplies = new Map<string, Reply>();

/** An answer may have arrived although its confirmation got lost. The card then shows it. */
function forgetArrived({ cards }: { cards: readonly DecisionCard[] }): void {
  for (const { cardId, sessionId, message, answer } of failedReplies.values()) {
    const given = answer && cards.find(({ id }) => id === cardId)?.answer;
    if (!given || !plainDataEqual(answer, { choiceIds: given.choiceIds, note: given.note })) continue;
    failedReplies.delete(cardId);
    pendingQueueSync.noteForgotten(sessionId, message.id);
  }
}
useDecisionDockStore.subscribe(forgetArrived);

/**
 * False when the text is no answer to this card, and should go out as an ordinary message.
 * @param sessionId where it was typed, which may be the persona's main conversation and not the thread that asks: a reply
 * that fails must be found again
 */
export async function answerQuotedCard(cardId: string, text: string, sessionId: string): Promise<boolean> {
  const card = useDecisionDockStore.getState().cards.find(({ id }) => id === cardId);
  if (!card || !text.trim() || !takesTypedReply(card)) return false;
  if (card.kind === 'secret') return submitSecretCardReply(card, sessionId, text);
  const answer = replyAnswerFor(card, text);
  if (!answer) return false;
  await submitCardReply(card, sessionId, text, answer);
  return true;
}

/** Resolves to whether the answer was delivered. */
export function submitCardReply(
  card: DecisionCard,
  sessionId: string,
  text: string,
  answer: CardAnswer,
  questionId?: string,
): Promise<boolean> {
  const reply = replyTo(card, sessionId, text, () => answerCard(card, answer), questionId);
  return deliver({ ...reply, answer });
}

/** False when there is no failed reply to this card, or when it has failed again. */
export async function retryCardReply(cardId: string): Promise<boolean> {
  const reply = failedReplies.get(cardId);
  if (!reply || pendingQueueSync.stateOf(reply.sessionId, reply.message.id) !== 'failed') return false;
  return deliver(reply);
}

/** Declines the request with the typed words. False when they should go out as an ordinary message. */
async function submitSecretCardReply(card: DecisionCard, sessionId: string, text: string): Promise<boolean> {
  const promptOf = () => secretRequestFor(card, secretPromptStore.getState().prompts);
  const decline = async (reply?: string) => {
    const prompt = promptOf();
    if (!prompt) throw new Error('secure input request is not loaded');
    await cancelSecretPrompt(prompt, reply);
  };
  if (!promptOf()?.durableRequest) {
    await deliver(replyTo(card, sessionId, text, () => decline(text.trim())));
    return true;
  }

  // Declining a durable request can't carry the words: the agent gets them as a message.
  let isDeclined = false;
  const declineThenSend = async () => {
    if (!isDeclined) await decline();
    isDeclined = true;
    // Sent under the reply's own id, so that a failed or repeated try never shows a second bubble.
    const { accepted } = await sync.sendMessage(sessionId, text.trim(), undefined, undefined, {
      localId: cardReplyMessageId(card.id),
    });
    if (!accepted) throw new Error('The conversation is not on this device');
  };
  try {
    await decline();
    return false;
  } catch (error) {
    const reply = replyTo(card, sessionId, text, declineThenSend);
    pendingQueueSync.addLocal(sessionId, reply.message, 'sending');
    keepFailed(reply, error);
    return true;
  }
}

function replyTo(
  card: DecisionCard,
  sessionId: string,
  text: string,
  land: Reply['land'],
  questionId?: string,
): Reply {
  const message = composeOutboxMessage({
    id: cardReplyMessageId(card.id),
    text: text.trim(),
    images: [],
    skills: [],
    replyTo: { excerpt: cardTitle(card) },
    goalMode: false,
    goalBudget: null,
  });
  // After a restart the composer has the words again, and goes on answering the card with them.
  const answers = { cardId: card.id, questionId };
  return { cardId: card.id, sessionId, message: { ...message, answers }, land };
}

async function deliver(reply: Reply): Promise<boolean> {
  const { cardId, sessionId, message, land } = reply;
  failedReplies.delete(cardId);
  pendingQueueSync.addLocal(sessionId, message, 'sending');
  try {
    await land();
    pendingQueueSync.noteForgotten(sessionId, message.id);
    return true;
  } catch (error) {
    keepFailed(reply, error);
    return false;
  }
}

function keepFailed(reply: Reply, error: unknown): void {
  failedReplies.set(reply.cardId, reply);
  const reason = lostAnswerText(error) ?? failureText(error);
  pendingQueueSync.noteFailed(reply.sessionId, reply.message.id, reason);
  forgetArrived(useDecisionDockStore.getState());
}
