/** Which copy of a card counts, when events, single reads and whole lists arrive in any order. */
import { plainDataEqual } from '@/utils/plainDataEqual';
import { type DecisionCard, type DecisionCardStatus, isLive, withFetchedMachine } from './decisionCard';

type Cards = readonly DecisionCard[];

/** What an event's action makes of a card that still calls itself pending. */
const STATUS_AFTER: ReadonlyMap<string, DecisionCardStatus> = new Map([
  ['answered', 'answered'],
  ['invalidated', 'invalidated'],
  ['withdrawn', 'withdrawn'],
  ['refreshed', 'invalidated'],
]);

/**
 * A higher version wins; a settled card is never revived by a copy of its own version. Another machine that knows a card's id
 * must not change what the user reads there, since the answer goes to the first.
 */
function replaces(card: DecisionCard, stored: DecisionCard): boolean {
  if (isFromElsewhere(card, stored)) return false;
  if (stored.version !== card.version) return stored.version < card.version;
  return isLive(stored) || !isLive(card);
}

const isFromElsewhere = ({ sourceMachineId: a }: DecisionCard, { sourceMachineId: b }: DecisionCard) =>
  !!a && !!b && a !== b;

export function upsertDecision(cards: Cards, card: DecisionCard): Cards {
  const stored = cards.find(({ id }) => id === card.id);
  if (!stored) return [...cards, card];
  if (!replaces(card, stored)) return cards;
  return cards.map((other) => (other === stored ? withFetchedMachine(card, stored.sourceMachineId) : other));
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
  const merged = new Map<string, DecisionCard>();
  for (const card of snapshot) {
    const copy = merged.get(card.id);
    if (!copy || replaces(card, copy)) merged.set(card.id, card);
  }
  const known = new Set(before);
  const stays = (card: DecisionCard) =>
    card.sourceMachineId !== machineId || !isLive(card) || !known.has(card);

  for (const card of cards) {
    const copy = merged.get(card.id);
    const isNewer =
      copy &&
      (isFromElsewhere(card, copy) ||
        card.version > copy.version ||
        (card.version === copy.version && !isLive(card)));
    // Most cards are as they were: they stay the same records, for the views that compare them.
    if (copy ? isNewer || plainDataEqual(card, copy) : stays(card)) {
      merged.set(card.id, withFetchedMachine(card, copy?.sourceMachineId ?? null));
    }
  }
  const result = [...merged.values()];
  const isSame = result.length === cards.length && result.every((card, index) => card === cards[index]);
  return isSame ? cards : result;
}
