/** Moves cards between the machines and the card store. */
import type { RpcTarget } from '@/rpc/client';
import { storage } from '@/sync/store/storage';
import { asError } from '@/utils/errorText';
import { isOfMachine, machineOfSession } from './answerTarget';
import {
  answerDecisionCard,
  fetchDecisionCard,
  fetchRetiredDecisionCards,
  fetchWobbaDecisionCards,
  refreshExpiredCard,
  shelveCardLater,
} from './cardOperations';
import {
  CARDS_HANDOFF_FEATURE,
  CARDS_LATER_FEATURE,
  dockTarget,
  fetchCardFeatures,
  isCardGoneError,
  isCardMissingError,
} from './cardProtocol';
import { type CardAnswer, type DecisionCard, resolveFetchedDecisionCard } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import { otherMachineLiveCards } from './decisionViews';

const dock = useDecisionDockStore.getState;

/** Reads one card from its machine into the store. Null when the machine answers with something else. */
export async function loadDecisionCard(
  cardId: string,
  machineId: string | null,
): Promise<DecisionCard | null> {
  const answer = await fetchDecisionCard(cardId, dockTarget(machineId));
  const card = resolveFetchedDecisionCard(answer, machineId, cardId);
  if (card) dock().putCards([card]);
  return card;
}

/** Loads the newest settled cards of a persona or a conversation, which the list of live cards leaves out. */
export async function loadRetiredDecisionCards(wobbaId: string, machineId: string | null): Promise<void> {
  const rows = await fetchRetiredDecisionCards(wobbaId, dockTarget(machineId));
  dock().putCards(rows.flatMap((row) => resolveFetchedDecisionCard(row, machineId) ?? []));
}

/** Learns how a card was settled elsewhere. Never fails. */
export async function reconcileCardById(card: DecisionCard): Promise<void> {
  const { id, sourceMachineId } = card;
  try {
    await loadDecisionCard(id, sourceMachineId);
  } catch (error) {
    // Any other failure says nothing about the card, whose state the next sync will show.
    if (!isCardMissingError(error)) return;
    const current = dock().cards.find(
      (other) => other.id === id && other.sourceMachineId === sourceMachineId,
    );
    const last = current ?? card;
    dock().putCards([{ ...last, status: 'invalidated', version: last.version + 1 }]);
  }
}

/** Reads the live cards of all machines but the given one again. */
export async function validateRetainedCards(machineId: string | null | undefined): Promise<void> {
  await Promise.all(otherMachineLiveCards(dock().cards, machineId).map(reconcileCardById));
}

export function answerCard(card: DecisionCard, { choiceIds, note }: CardAnswer): Promise<void> {
  return changeCard(card, 'answered', (target) => answerDecisionCard(card.id, choiceIds, note, target));
}

/** Puts the card aside; it keeps its place in the list of what waits. */
export function shelveCard(card: DecisionCard): Promise<void> {
  return changeCard(card, 'later', (target) => shelveCardLater(card.id, target));
}

/** Has the machine raise a new card in place of one that expired. */
export function refreshCard(card: DecisionCard): Promise<void> {
  return changeCard(card, 'refreshed', (target) => refreshExpiredCard(card.id, target));
}

/** When the card was settled elsewhere this fails too, after the store has learned how. */
async function changeCard(
  card: DecisionCard,
  action: string,
  change: (target: RpcTarget) => Promise<unknown>,
): Promise<void> {
  try {
    const changed = await change(dockTarget(card.sourceMachineId));
    dock().ingestEvent(action, changed, card.sourceMachineId);
  } catch (error) {
    if (isCardGoneError(error)) await reconcileCardById(card);
    throw error;
  }
}

/** Replaces the machine's share of the store by its live cards. An aborted load ends quietly. */
export async function loadDecisionCards(machineId: string, signal?: AbortSignal): Promise<void> {
  const before = dock().cards;
  const token = dock().beginLoad(machineId);
  try {
    const rows = await fetchWobbaDecisionCards(null, dockTarget(machineId), signal);
    const cards = rows
      .flatMap((row) => resolveFetchedDecisionCard(row, machineId) ?? [])
      .filter(({ sessionId }) => isOfMachine({ machineId }, machineOfSession(storage.getState(), sessionId)));
    dock().finishLoad(machineId, token, cards, before, null);
  } catch (error) {
    if (signal?.aborted) return;
    dock().finishLoad(machineId, token, null, before, asError(error));
    throw error;
  }
}

/** Asks whether the machine has cards at all, and loads them. A failure is kept in the store. */
export async function syncMachineCards(machineId: string, signal?: AbortSignal): Promise<void> {
  const token = dock().beginLoad(machineId);
  try {
    const features = await fetchCardFeatures(dockTarget(machineId));
    if (signal?.aborted || dock().requests.get(machineId) !== token) return;
    dock().setFeatures(machineId, features);
    if (features.includes(CARDS_LATER_FEATURE) || features.includes(CARDS_HANDOFF_FEATURE)) {
      await loadDecisionCards(machineId, signal);
    } else {
      dock().finishLoad(machineId, token, null, [], null);
    }
  } catch (error) {
    if (!signal?.aborted) dock().finishLoad(machineId, token, null, [], asError(error));
  }
}
