/** The decision cards of all machines, and how each machine's last load went. */
import { create } from 'zustand';
import { withEntry } from '@/utils/mapEntries';
import { CARDS_LATER_FEATURE } from './cardProtocol';
import { type DecisionCard, parseDecisionCard } from './decisionCard';
import { mergeDecisionSnapshot, reduceDecisionEvent, upsertDecision } from './decisionMerge';

type Cards = readonly DecisionCard[];

export type DecisionDockState = {
  cards: Cards;
  /** A machine is absent until it has said which features of the card protocol it has. */
  features: ReadonlyMap<string, readonly string[]>;
  /** The number of each machine's latest load. */
  requests: ReadonlyMap<string, number>;
  errors: ReadonlyMap<string, Error | null>;
  /** Gives the token without which the load can't finish: only the one begun last counts. */
  beginLoad(machineId: string): number;
  finishLoad(machineId: string, token: number, cards: Cards | null, before: Cards, error: Error | null): void;
  setFeatures(machineId: string, features: readonly string[]): void;
  /** Takes a card as a machine sends it. */
  ingestEvent(action: string, wireCard: unknown, machineId: string | null): void;
  /** Takes cards that were read one by one. */
  putCards(cards: Cards): void;
};

export const useDecisionDockStore = create<DecisionDockState>((set, get) => {
  const setCards = (cards: Cards) => {
    if (cards !== get().cards) set({ cards });
  };
  return {
    cards: [],
    features: new Map(),
    requests: new Map(),
    errors: new Map(),

    beginLoad(machineId) {
      const token = (get().requests.get(machineId) ?? 0) + 1;
      set({ requests: withEntry(get().requests, machineId, token) });
      return token;
    },

    finishLoad(machineId, token, loaded, before, error) {
      const { cards, requests, errors } = get();
      if (requests.get(machineId) !== token) return;
      set({
        cards: loaded ? mergeDecisionSnapshot(cards, loaded, machineId, before) : cards,
        errors: withEntry(errors, machineId, error),
      });
    },

    setFeatures: (machineId, features) => set({ features: withEntry(get().features, machineId, features) }),

    ingestEvent(action, wireCard, machineId) {
      const card = parseDecisionCard(wireCard);
      if (card) setCards(reduceDecisionEvent(get().cards, action, card, machineId));
    },

    putCards: (cards) => setCards(cards.reduce(upsertDecision, get().cards)),
  };
});

/** Whether the machine raises decision cards; undefined until it has said so. */
export function cardSupportOf(
  { features }: DecisionDockState,
  machineId: string | null | undefined,
): 'supported' | 'unsupported' | undefined {
  const offered = features.get(machineId ?? '');
  return offered && (offered.includes(CARDS_LATER_FEATURE) ? 'supported' : 'unsupported');
}
