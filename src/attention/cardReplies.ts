/**
 * An answer typed into the composer stands in the conversation like a message on its way, while it travels as an
 * operation on its card. Once it has landed the card shows it; if it fails, it stays there and can be tried again.
 */
import { pendingQueueSync } from '@/sync/outbox/pendingQueueSync';
import { composeOutboxMessage, type OutboxMessage } from '@/sync/submissions/outboxMessage';
import { failureText } from '@/utils/errorText';
import { cardReplyMessageId, replyAnswerFor, takesTypedReply } from './cardReplyPlan';
import { type CardAnswer, cardTitle, type DecisionCard } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import { answerCard } from './decisionLoads';

type Reply = { card: DecisionCard; sessionId: string; message: OutboxMessage; answer: CardAnswer };

const failedReplies = new Map<string, Reply>();

/** False when the text is no answer to this card, and should go out as an ordinary message. */
export async function answerQuotedCard(cardId: string, text: string): Promise<boolean> {
  const card = useDecisionDockStore.getState().cards.find(({ id }) => id === cardId);
  const answer = card && takesTypedReply(card) ? replyAnswerFor(card, text) : null;
  if (!card || !answer) return false;
  await submitCardReply(card, card.sessionId ?? '', text, answer);
  return true;
}

/** Whether the answer landed. */
export function submitCardReply(
  card: DecisionCard,
  sessionId: string,
  text: string,
  answer: CardAnswer,
): Promise<boolean> {
  const message = composeOutboxMessage({
    id: cardReplyMessageId(card.id),
    text: text.trim(),
    images: [],
    skills: [],
    replyTo: { excerpt: cardTitle(card) },
    goalMode: false,
    goalBudget: null,
  });
  return deliver({ card, sessionId, message, answer });
}

export async function retryCardReply(cardId: string): Promise<boolean> {
  const reply = failedReplies.get(cardId);
  return reply !== undefined && deliver(reply);
}

async function deliver(reply: Reply): Promise<boolean> {
  const { card, sessionId, message, answer } = reply;
  failedReplies.delete(card.id);
  pendingQueueSync.addLocal(sessionId, message, 'sending');
  try {
    await answerCard(card, answer);
    pendingQueueSync.noteForgotten(sessionId, message.id);
    return true;
  } catch (error) {
    failedReplies.set(card.id, reply);
    pendingQueueSync.noteFailed(sessionId, message.id, failureText(error));
    return false;
  }
}
