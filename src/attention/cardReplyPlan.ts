/** What a reply typed into the composer means to the card it quotes: a refusal with a reason. */
import { CARD_KINDS } from './cardKinds';
import type { CardAnswer, DecisionCard } from './decisionCard';

const REPLY_ID_PREFIX = 'card-reply-';

export function takesTypedReply({ status, kind }: DecisionCard): boolean {
  const { refusal, takes } = CARD_KINDS[kind];
  return status === 'pending' && (refusal !== null || takes === 'secure-input');
}

export function replyAnswerFor(card: DecisionCard, text: string): CardAnswer | null {
  const { refusal } = CARD_KINDS[card.kind];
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
