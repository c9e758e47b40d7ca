/** The secrets that agents ask for. */
import { createStore } from 'zustand';
import { isJsonObject } from '@/utils/json';
import { callCardMethod, dockTarget } from './cardProtocol';
import { cardFact, type DecisionCard } from './decisionCard';

export type SecretPrompt = {
  id: string;
  machineId: string | null;
  sessionId: string | null;
  /** The machine keeps the request until its secret is there, whatever the user says meanwhile. */
  durableRequest: boolean;
};

/** STAND-IN: no machine is asked for its prompts yet, so that there are none to show or answer. */
export const secretPromptStore = createStore<{ prompts: readonly SecretPrompt[] }>(() => ({ prompts: [] }));

/** Declines it, with the user's words for the agent. Fails when the machine does not hear of it. */
export async function cancelSecretPrompt(
  { id, machineId, sessionId }: SecretPrompt,
  reply?: string,
): Promise<void> {
  const params = { promptId: id, machineId, sessionId, ...(reply && { reply }) };
  await callCardMethod('secret-prompt-cancel', params, dockTarget(machineId));
  secretPromptStore.setState(({ prompts }) => ({ prompts: prompts.filter((held) => held.id !== id) }));
}

/** The prompt for which a secret card stands: the listed one, else one made from the card. */
export function secretRequestFor(card: DecisionCard, prompts: readonly SecretPrompt[]): SecretPrompt | null {
  const fact = cardFact(card, 'secret');
  if (!isJsonObject(fact)) return null;
  const durableRequest = fact.sink === 'vault' || fact.sink === 'ephemeral';
  const id = durableRequest ? card.id : card.correlationId;
  if (!id) return null;
  const { sourceMachineId: machineId, sessionId } = card;
  const listed = prompts.find(
    (prompt) => prompt.id === id && prompt.machineId === machineId && prompt.sessionId === sessionId,
  );
  return listed ?? { id, machineId, sessionId, durableRequest };
}
