/** Finds the conversation of a tapped notification that names only its card, which may not have arrived here yet. */
import { withDeadline } from '@/net/abort';
import { t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { pause } from '@/utils/pause';
import { type DecisionCard, type DecisionCardStatus, isLive } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import { loadDecisionCard, loadDecisionCards } from './decisionLoads';

type CardPlace = { sessionId: string; machineId: string; cardId: string };

export type CardPushTarget =
  | { kind: 'report'; machineId: string | null }
  | ({ kind: 'card' } & CardPlace)
  | ({ kind: 'settled'; status: DecisionCardStatus } & CardPlace);

/** Delay before each lookup. */
export const CARD_PUSH_RETRY_MS = [0, 1500, 3000, 4500];
const LOOKUP_TIMEOUT_MS = 6000;

export function pushCardId(payload: unknown): string | null {
  const ids = isJsonObject(payload) ? [payload.cardId, payload.requestId] : [];
  return ids.map((id) => (typeof id === 'string' ? id.trim() : '')).find(Boolean) ?? null;
}

/** Null for a notification without a card. Fails with a text for the user. */
export async function resolveCardPush(
  payload: unknown,
  machineIds: readonly string[],
  { retryDelaysMs = CARD_PUSH_RETRY_MS } = {},
): Promise<CardPushTarget | null> {
  if (!isJsonObject(payload) || typeof payload.cardId !== 'string' || !payload.cardId) return null;
  const { cardId } = payload;
  const named = (typeof payload.machineId === 'string' && payload.machineId) || null;
  const isOwn = named !== null && machineIds.includes(named);
  if (payload.cardType === 'live-report' || cardId.startsWith('rp_')) {
    return { kind: 'report', machineId: isOwn ? named : null };
  }
  if (named && !isOwn) throw new Error(t('i18nWobba.pushWrongAccount'));

  for (const delayMs of retryDelaysMs) {
    if (delayMs > 0) await pause(delayMs);
    const target = await lookForCard(cardId, named ? [named] : machineIds);
    if (target) return target;
  }
  throw new Error(t('i18nWobba.pushCardNotSynced'));
}

async function lookForCard(cardId: string, machineIds: readonly string[]): Promise<CardPushTarget | null> {
  const stored = () =>
    useDecisionDockStore
      .getState()
      .cards.find(({ id, sourceMachineId }) => id === cardId && machineIds.includes(sourceMachineId ?? ''));

  const current = stored();
  if (!current || !isLive(current)) {
    await firstFound(machineIds, (machineId) => loadDecisionCards(machineId).then(stored));
  }
  const place = placeOf(stored());
  if (place) return { kind: 'card', ...place };

  return firstFound(machineIds, async (machineId): Promise<CardPushTarget | null> => {
    const card = await loadDecisionCard(cardId, machineId);
    const read = placeOf(card);
    if (!card || !read) return null;
    return isLive(card) ? { kind: 'card', ...read } : { kind: 'settled', status: card.status, ...read };
  });
}

function placeOf(card: DecisionCard | null | undefined): CardPlace | null {
  const sessionId = card?.wobbaId ?? card?.sessionId;
  return sessionId && card?.sourceMachineId
    ? { sessionId, machineId: card.sourceMachineId, cardId: card.id }
    : null;
}

/** Asks all machines at once. One that fails or is slow counts as one that found nothing. */
function firstFound<T>(
  machineIds: readonly string[],
  ask: (machineId: string) => Promise<T | null | undefined>,
): Promise<T | null> {
  return new Promise((resolve) => {
    const lookups = machineIds.map(async (machineId) => {
      const found = await withDeadline(ask(machineId), LOOKUP_TIMEOUT_MS, 'card lookup');
      if (found) resolve(found);
    });
    void Promise.allSettled(lookups).then(() => resolve(null));
  });
}
