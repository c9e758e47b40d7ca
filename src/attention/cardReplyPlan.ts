/** What a reply typed into the composer means to the card it quotes: a refusal with a reason. */
import type { CardAnswer, DecisionCard, DecisionCardKind } from './decisionCard';

const REPLY_ID_PREFIX = 'card-reply-';

const REFUSALS: ReadonlyMap<DecisionCardKind, string> = new Map([
  ['permission', 'deny'],
  ['question', 'dismiss'],
  ['confirm', 'reject'],
  ['handoff', 'decline'],
]);

export function takesTypedReply(card: DecisionCard): boolean {
  return card.status === 'pending' && (card.kind === 'secret' || REFUSALS.has(card.kind));
}

export function replyAnswerFor(card: DecisionCard, text: string): CardAnswer | null {
  const refusal = REFUSALS.get(card.kind);
  const note = text.trim();
  return refusal && note ? { choiceIds: [refusal], note } : null;
}

/** Every reply to one card has the same id. */
export function cardReplyMessageId(cardId: string): string {
  return REPLY_ID_PREFIX + cardId;
}

export function cardIdOfReplyMessage(messageId: string): string | null {
  const id = messageId.replace(/#[^#]*$/, '');
  return (id.startsWith(REPLY_ID_PREFIX) && id.slice(REPLY_ID_PREFIX.length)) || null;
}
