/** Which cards wait for the user. */
import { type DecisionCard, isEffectivelyExpired, isLive } from './decisionCard';

export type WobbaBadge = {
  count: number;
  /** "later" when only shelved or parked cards wait. */
  tone: 'active' | 'later' | 'none';
  ring: boolean;
};

export const NO_BADGE: WobbaBadge = { count: 0, tone: 'none', ring: false };

/** @param earlier the conversations that this one continues */
export function wobbaBadgeFor(
  cards: readonly DecisionCard[],
  wobbaId: string | null | undefined,
  nowMs: number,
  ring: boolean,
  earlier: readonly string[],
): WobbaBadge {
  if (!wobbaId) return NO_BADGE;
  const owners = new Set<string | null>([wobbaId, ...earlier]);
  const waiting = cards.filter(
    (card) =>
      card.kind !== 'suggestion' &&
      (owners.has(card.wobbaId) || owners.has(card.sessionId)) &&
      isLive(card) &&
      (card.later || !isEffectivelyExpired(card, nowMs)),
  );
  if (waiting.length === 0) return NO_BADGE;
  const active = waiting.some(({ later, parked }) => !later && !parked);
  return { count: waiting.length, tone: active ? 'active' : 'later', ring: ring && active };
}
