/** Which cards of a persona or a conversation wait for the user, which are shelved, and which are done. */
import { rememberEach } from '@/utils/remember';
import { CARD_KINDS, type CardKind } from './cardKinds';
import {
  byQueueOrder,
  type DecisionCard,
  type DecisionCardStatus,
  isEffectivelyExpired,
  isLive,
} from './decisionCard';

type Cards = readonly DecisionCard[];
type Id = string | null | undefined;

/** Active and later cards stand oldest first, retired ones newest first. */
export type DecisionView = { active: Cards; later: Cards; retired: Cards };

export type WobbaBadge = {
  count: number;
  /** "later" when only shelved or parked cards wait. */
  tone: 'active' | 'later' | 'none';
  ring: boolean;
};

export const NO_BADGE: WobbaBadge = { count: 0, tone: 'none', ring: false };
const EMPTY_VIEW: DecisionView = { active: [], later: [], retired: [] };

/** @param earlier the conversations that this one continues */
export function cardsOfConversation(
  cards: Cards,
  ownerId: Id,
  earlier: readonly string[] = [],
): DecisionCard[] {
  if (!ownerId) return [];
  const byOwner = cardsByOwner(cards);
  return [...new Set([ownerId, ...earlier].flatMap((owner) => byOwner.get(owner) ?? []))];
}

/** Computed once for each state of the store, and shared by all views. */
const cardsByOwner = rememberEach((cards: Cards) => {
  const byOwner = new Map<string, DecisionCard[]>();
  const add = (owner: string | null, card: DecisionCard) => {
    const own = owner && byOwner.get(owner);
    if (own) own.push(card);
    else if (owner) byOwner.set(owner, [card]);
  };
  for (const card of cards) {
    if (!CARD_KINDS[card.kind].waits) continue;
    add(card.wobbaId, card);
    if (card.sessionId !== card.wobbaId) add(card.sessionId, card);
  }
  return byOwner;
});

/**
 * @param ownerId a persona's main conversation, or any conversation
 * @param machineId absent for the cards of every machine; null while the machine isn't known, which shows none
 * @param earlier the conversations that this one continues
 */
export function selectConversationDecisionView(
  cards: Cards,
  ownerId: Id,
  machineId: Id,
  nowMs: number,
  earlier: readonly string[] = [],
): DecisionView {
  if (machineId === null || machineId === '') return EMPTY_VIEW;
  const own = cardsOfConversation(cards, ownerId, earlier).filter(
    ({ sourceMachineId }) => machineId === undefined || sourceMachineId === machineId,
  );
  if (own.length === 0) return EMPTY_VIEW;

  const active: DecisionCard[] = [];
  const later: DecisionCard[] = [];
  const retired: DecisionCard[] = [];
  for (const card of own) {
    if (!isLive(card)) retired.push(card);
    else if (!isOverdue(card, nowMs)) (isAside(card) ? later : active).push(card);
  }
  return {
    active: active.sort(byQueueOrder),
    later: later.sort(byQueueOrder),
    retired: retired.sort((a, b) => byQueueOrder(b, a)),
  };
}

/** A card past its deadline stands in no list until its machine reports the end. A shelved one can still be refreshed. */
function isOverdue(card: DecisionCard, nowMs: number): boolean {
  return !card.later && isEffectivelyExpired(card, nowMs);
}

const isAside = ({ later, parked }: DecisionCard) => later || parked;

export function awaitingCards({ active, later }: DecisionView): Cards {
  return later.length === 0 ? active : [...active, ...later];
}

export function awaitingCount({ active, later }: DecisionView): number {
  return active.length + later.length;
}

/** The steps that wait for the user to take over in a conversation, or anywhere in a persona. */
export function selectHandoffCardsForSession(
  cards: Cards,
  sessionId: Id,
  wobbaId: Id = null,
): DecisionCard[] {
  if (!sessionId) return [];
  return cards.filter(
    (card) =>
      card.kind === 'handoff' &&
      card.status === 'pending' &&
      !card.later &&
      (card.sessionId === sessionId || (!!wobbaId && card.wobbaId === wobbaId)),
  );
}

/** What the conversation waits for the user to confirm on this machine, the oldest first. */
export function selectSessionConfirmCards(
  cards: Cards,
  sessionId: Id,
  machineId: Id,
  nowMs: number,
): DecisionCard[] {
  if (!sessionId || !machineId) return [];
  return cards
    .filter(
      (card) =>
        card.kind === 'confirm' &&
        card.status === 'pending' &&
        card.sessionId === sessionId &&
        card.sourceMachineId === machineId &&
        !isEffectivelyExpired(card, nowMs),
    )
    .sort(byQueueOrder);
}

/** The live cards of all machines but the given one, or of all machines if none is given. */
export function otherMachineLiveCards(cards: Cards, machineId: Id): DecisionCard[] {
  return cards.filter((card) => isLive(card) && (!machineId || card.sourceMachineId !== machineId));
}

/** The cards that wait for the user on these machines. */
export function machineBadgeFor(
  cards: Cards,
  machineIds: readonly string[],
  nowMs: number,
): { count: number; urgent: boolean } {
  const waiting = cards.filter(
    (card) =>
      CARD_KINDS[card.kind].waits &&
      machineIds.includes(card.sourceMachineId ?? '') &&
      isLive(card) &&
      !isOverdue(card, nowMs),
  );
  return { count: waiting.length, urgent: !waiting.every(isAside) };
}

/** Where the pager stands, such as "2/3". */
export function counterLabel(cursor: number, total: number): string {
  if (total <= 0) return '';
  return `${Math.min(Math.max(Math.floor(cursor), 0), total - 1) + 1}/${total}`;
}

export type PrimaryAction = 'refresh' | 'awaiting-expiry' | CardKind['takes'];

export function primaryActionFor(card: DecisionCard, nowMs: number): PrimaryAction {
  if (card.status === 'expired') return 'refresh';
  if (isEffectivelyExpired(card, nowMs)) return 'awaiting-expiry';
  return CARD_KINDS[card.kind].takes;
}

/** @param requestCount how many requests wait without a card */
export function badgeOf(view: DecisionView, requestCount: number, ring: boolean): WobbaBadge {
  const count = awaitingCount(view) + requestCount;
  if (count === 0) return NO_BADGE;
  const active = view.active.length + requestCount > 0;
  return { count, tone: active ? 'active' : 'later', ring: ring && active };
}

export function badgeLabel(count: number): string {
  if (count <= 0) return '';
  return count > 99 ? '99+' : String(count);
}

/**
 * The card that a machine has raised in place of an expired one. No field links the two, so they are matched by
 * content.
 */
export function successorOf(card: DecisionCard, cards: Cards): DecisionCard | undefined {
  return cards.find(
    ({ status, kind, title, sessionId, sourceMachineId, createdAtMs }) =>
      status === 'pending' &&
      createdAtMs > card.createdAtMs &&
      kind === card.kind &&
      title === card.title &&
      sessionId === card.sessionId &&
      sourceMachineId === card.sourceMachineId,
  );
}

/** The result of a screen's own lookup of a card. */
export type RequestLookup = {
  /** Whether the lookup was for the request now on screen. */
  matchedKey: boolean;
  card: DecisionCard | null;
  error: Error | null;
};

export type InteractionRequestView =
  | { kind: 'loading' | 'missing' }
  | { kind: 'error' | 'retryable'; error: Error }
  | { kind: 'terminal'; status: Exclude<DecisionCardStatus, 'pending'>; fromStore: boolean }
  | { kind: 'ready'; card: DecisionCard };

/** What a screen for one request shows, from the store's card, the failure of its machine's last load and its own reading. */
export function resolveInteractionRequestView({
  storeCard,
  storeError,
  lookup,
}: {
  storeCard?: DecisionCard | null;
  storeError?: Error | null;
  lookup: RequestLookup | null;
}): InteractionRequestView {
  if (storeError) return { kind: 'error', error: storeError };
  // A shelved card that expired is no end: it can be refreshed.
  if (storeCard && storeCard.status !== 'pending' && !isLive(storeCard)) {
    return { kind: 'terminal', status: storeCard.status, fromStore: true };
  }
  const read = lookup?.matchedKey ? lookup : null;
  const card = storeCard ?? (read?.card?.status === 'pending' ? read.card : null);
  if (card?.sessionId) return { kind: 'ready', card };
  if (!read) return card ? { kind: 'missing' } : { kind: 'loading' };
  if (read.error !== null) return { kind: 'retryable', error: read.error };
  if (read.card && read.card.status !== 'pending') {
    return { kind: 'terminal', status: read.card.status, fromStore: false };
  }
  return { kind: 'missing' };
}
