/** The operations on a machine's cards. Each gives cards as the machine sends them. */
import type { RpcTarget } from '@/rpc/client';
import { trackStep } from '@/track/tracking';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { callCardMethod } from './cardProtocol';

const PAGE_MAX_CARDS = 100;
const RETIRED_STATUSES = ['invalidated', 'withdrawn', 'answered', 'expired'];
const RETIRED_MAX_CARDS = 30;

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
  surface: 'decision' | 'list' = 'decision',
): Promise<unknown> {
  const answer = () => callCardMethod('card-answer', { cardId, choiceIds, note, actor: 'human' }, target);
  return trackStep('card.answer', answer, { surface, remote: target !== 'local' });
}

/** Has the machine raise an expired, shelved card again. */
export async function refreshExpiredCard(cardId: string, target: RpcTarget): Promise<unknown> {
  return asJsonObject(await callCardMethod('card-refresh', { cardId, actor: 'human' }, target)).card;
}

export function shelveCardLater(cardId: string, target: RpcTarget): Promise<unknown> {
  return callCardMethod('card-snooze', { cardId, mode: 'later', actor: 'human' }, target);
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

/**
 * The newest settled cards of a persona or a conversation, at most `limit` of each status. Fails when no status could
 * be read.
 */
export async function fetchRetiredDecisionCards(
  wobbaId: string,
  target: RpcTarget,
  limit = RETIRED_MAX_CARDS,
): Promise<unknown[]> {
  const filter = { cursor: null, limit, domain: null, wobbaId, includeLater: true, laterOnly: false };
  const pages = await Promise.allSettled(
    RETIRED_STATUSES.map((status) => callCardMethod('card-list', { ...filter, status }, target)),
  );
  const [first] = pages;
  if (first?.status === 'rejected' && pages.every(({ status }) => status === 'rejected')) throw first.reason;
  return pages.flatMap((page): unknown[] => {
    const { cards } = asJsonObject(page.status === 'fulfilled' ? page.value : null);
    return Array.isArray(cards) ? cards : [];
  });
}
