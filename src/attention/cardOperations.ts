/** The operations on a machine's cards. Each gives cards as the machine sends them. */
import type { RpcTarget } from '@/rpc/client';
import { trackStep } from '@/track/tracking';
import { isJsonObject } from '@/utils/json';
import { callCardMethod } from './cardProtocol';

const PAGE_MAX_CARDS = 100;

export function fetchDecisionCard(cardId: string, target: RpcTarget): Promise<unknown> {
  return trackStep('card.open', () => callCardMethod('card-get', { cardId }, target), {
    remote: target !== 'local',
  });
}

export function answerDecisionCard(
  cardId: string,
  choiceIds: readonly string[],
  note: string | null,
  target: RpcTarget,
): Promise<unknown> {
  const answer = () => callCardMethod('card-answer', { cardId, choiceIds, note, actor: 'human' }, target);
  return trackStep('card.answer', answer, { surface: 'decision', remote: target !== 'local' });
}

/** The live cards of a persona or, without one, of the whole machine. */
export async function fetchWobbaDecisionCards(
  wobbaId: string | null,
  target: RpcTarget,
  signal?: AbortSignal,
): Promise<unknown[]> {
  const failIfCancelled = () => {
    if (signal?.aborted) throw new Error('Card sync cancelled');
  };

  const readAllPages = async (status: string, laterOnly: boolean) => {
    const filter = { limit: PAGE_MAX_CARDS, status, domain: null, wobbaId, includeLater: true, laterOnly };
    const cards: unknown[] = [];
    const seen = new Set<string>();
    for (let cursor: string | null = null; ; ) {
      failIfCancelled();
      const page = await callCardMethod('card-list', { cursor, ...filter }, target);
      failIfCancelled();
      if (!isJsonObject(page) || !Array.isArray(page.cards)) throw new Error('Invalid card-list response');
      cards.push(...page.cards);
      if (!page.hasMore) return cards;
      cursor = typeof page.nextCursor === 'string' ? page.nextCursor : '';
      if (!cursor || seen.has(cursor)) throw new Error('Invalid card-list pagination cursor');
      seen.add(cursor);
    }
  };

  return (await Promise.all([readAllPages('pending', false), readAllPages('expired', true)])).flat();
}
