/**
 * A machine's cards as one flat list, for a client without decision views: each card takes a single option, or is snoozed
 * until a time. Nothing in the app calls it yet.
 */
import type { RpcTarget } from '@/rpc/client';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { answerDecisionCard } from './cardOperations';
import { CARDS_CAPABILITY, callCardMethod, lacksCardProtocol } from './cardProtocol';

const PAGE_MAX_CARDS = 50;
const SNOOZE_MS = 3_600_000;

export type AttentionCards = {
  /** As the machine sends them. */
  cards: unknown[];
  unreachableMachines: string[];
  degraded?: boolean;
};

export class AttentionUpgradeRequiredError extends Error {
  override readonly name = 'AttentionUpgradeRequiredError';
  readonly code = 'attention-upgrade-required';

  constructor(message = 'The target daemon does not support the current Attention card protocol') {
    super(message);
  }
}

/** The newest pending cards. */
export async function fetchAttentionCards(target: RpcTarget = 'local'): Promise<AttentionCards> {
  await requireCardList(target);
  const filter = { cursor: null, limit: PAGE_MAX_CARDS, status: 'pending', domain: null };
  const page = await callCardMethod('card-list', filter, target);
  if (page === null) return { cards: [], unreachableMachines: [] };
  if (!isJsonObject(page) || !Array.isArray(page.cards)) throw new Error('Invalid card-list response');
  return { cards: page.cards, unreachableMachines: [], degraded: false };
}

export async function answerAttentionCard(
  { cardId, optionId, annotation }: { cardId: string; optionId?: string | null; annotation?: string | null },
  target: RpcTarget = 'local',
): Promise<{ answered: boolean; card: unknown }> {
  const choiceIds = optionId ? [optionId] : [];
  const card = await answerDecisionCard(cardId, choiceIds, annotation ?? null, target, 'list');
  return { answered: asJsonObject(card).status === 'answered', card };
}

/** Snoozes the card for an hour if no time is given. */
export async function snoozeAttentionCard(
  { cardId, untilMs = Date.now() + SNOOZE_MS }: { cardId: string; untilMs?: number },
  target: RpcTarget = 'local',
): Promise<{ snoozed: true }> {
  await callCardMethod('card-snooze', { cardId, untilMs, actor: 'human' }, target);
  return { snoozed: true };
}

async function requireCardList(target: RpcTarget): Promise<void> {
  const answer = await callCardMethod('card-capabilities', {}, target).catch((error: unknown) => {
    throw lacksCardProtocol(error) ? new AttentionUpgradeRequiredError() : error;
  });
  const { capability, methods } = asJsonObject(answer);
  if (capability !== CARDS_CAPABILITY || !Array.isArray(methods) || !methods.includes('card-list')) {
    throw new AttentionUpgradeRequiredError();
  }
}
