/** Which copy of a card holds, when events, single reads and whole lists arrive in any order. */
import { type DecisionCard, type DecisionCardStatus, isLive, withFetchedMachine } from './decisionCard';

type Cards = readonly DecisionCard[];

/** What an event's action makes of a card that still calls itself pending. */
const STATUS_AFTER: ReadonlyMap<string, DecisionCardStatus> = new Map([
  ['answered', 'answered'],
  ['invalidated', 'invalidated'],
  ['withdrawn', 'withdrawn'],
  ['refreshed', 'invalidated'],
]);

/** A higher version wins; a settled card is never revived by a copy of its own version. */
export function upsertDecision(cards: Cards, card: DecisionCard): Cards {
  const stored = cards.find(({ id }) => id === card.id);
  if (!stored) return [...cards, card];
  if (stored.version > card.version) return cards;
  if (stored.version === card.version && !isLive(stored) && isLive(card)) return cards;
  return cards.map((held) => (held === stored ? withFetchedMachine(card, stored.sourceMachineId) : held));
}

export function reduceDecisionEvent(
  cards: Cards,
  action: string,
  sent: DecisionCard,
  machineId: string | null,
): Cards {
  const card = withFetchedMachine(sent, machineId);
  const status = card.status === 'pending' ? STATUS_AFTER.get(action) : undefined;
  return upsertDecision(cards, status ? { ...card, status } : card);
}

/**
 * @param snapshot the live cards of one machine, as just read
 * @param before the cards as they stood when that read began: what has arrived since is newer than the snapshot
 */
export function mergeDecisionSnapshot(
  cards: Cards,
  snapshot: Cards,
  machineId: string,
  before: Cards,
): Cards {
  const fresh = snapshot.reduce<Cards>(upsertDecision, []);
  const listed = new Map(fresh.map((card) => [card.id, card]));
  const known = new Set(before);
  const stays = (card: DecisionCard) => {
    if (card.sourceMachineId !== machineId) return true;
    const copy = listed.get(card.id);
    if (!copy) return !isLive(card) || !known.has(card);
    return copy.version < card.version || (copy.version === card.version && !isLive(card));
  };
  return cards.filter(stays).reduce(upsertDecision, fresh);
}
