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
import { cancelSecretPrompt, secretPromptStore, secretRequestFor } from './secretPromptStore';

type Reply = { cardId: string; sessionId: string; message: OutboxMessage; land: () => Promise<void> };

const failedReplies = new Map<string, Reply>();

/** False when the text is no answer to this card, and should go out as an ordinary message. */
export async function answerQuotedCard(cardId: string, text: string): Promise<boolean> {
  const card = useDecisionDockStore.getState().cards.find(({ id }) => id === cardId);
  if (!card || !takesTypedReply(card)) return false;
  if (card.kind === 'secret') return declineSecret(card, text);
  const answer = replyAnswerFor(card, text);
  if (!answer) return false;
  await submitCardReply(card, card.sessionId ?? '', text, answer);
  return true;
}

/** A request that is kept has no place for the words: the agent gets them as a message. */
async function declineSecret(card: DecisionCard, text: string): Promise<boolean> {
  const prompt = secretRequestFor(card, secretPromptStore.getState().prompts);
  if (!prompt) return false;
  if (prompt.durableRequest) {
    await cancelSecretPrompt(prompt);
    return false;
  }
  await deliverReply(card, card.sessionId ?? '', text, () => cancelSecretPrompt(prompt, text.trim()));
  return true;
}

/** Whether the answer landed. */
export function submitCardReply(
  card: DecisionCard,
  sessionId: string,
  text: string,
  answer: CardAnswer,
): Promise<boolean> {
  return deliverReply(card, sessionId, text, () => answerCard(card, answer));
}

function deliverReply(
  card: DecisionCard,
  sessionId: string,
  text: string,
  land: Reply['land'],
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
  return deliver({ cardId: card.id, sessionId, message, land });
}

export async function retryCardReply(cardId: string): Promise<boolean> {
  const reply = failedReplies.get(cardId);
  return reply !== undefined && deliver(reply);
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
    failedReplies.set(cardId, reply);
    pendingQueueSync.noteFailed(sessionId, message.id, failureText(error));
    return false;
  }
}
