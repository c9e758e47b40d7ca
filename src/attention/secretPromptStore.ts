/** The secrets that agents ask for. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { createStore } from 'zustand/vanilla';
import { asJsonObject } from '@/utils/json';
import { withCount } from '@/utils/mapEntries';
import { callCardMethod, dockTarget } from './cardProtocol';
import { cardFact, cardTitle, type DecisionCard } from './decisionCard';

export type SecretPrompt = {
  id: string;
  machineId: string | null;
  sessionId: string | null;
  label: string;
  purpose: string;
  /** "ephemeral" is handed on once, and kept nowhere. */
  sink: 'vault' | 'ephemeral';
  /** Under which the vault keeps it. */
  name: string | null;
  createdAt: number;
  deadlineAt: number;
  /** Shown inside a card, and so not by itself. */
  embedded: boolean;
  /** The machine keeps the request until its secret is there, whatever the user says meanwhile. */
  durableRequest: boolean;
};

type PromptPlace = Pick<SecretPrompt, 'id' | 'machineId' | 'sessionId'>;

type SecretPromptState = {
  prompts: readonly SecretPrompt[];
  /** How many views show each session's prompts: those need no notice. */
  claims: ReadonlyMap<string, number>;
};

/** Without a deadline, a prompt made from a card is good for this long. */
const CARD_PROMPT_VALID_MS = 300_000;

/** STAND-IN: no machine is asked for its prompts yet, so that only those of cards are shown. */
export const secretPromptStore = createStore<SecretPromptState>()(() => ({ prompts: [], claims: new Map() }));

/** In the order they were asked. */
export function useSecretPromptsForSession(sessionId: string): readonly SecretPrompt[] {
  return useStore(
    secretPromptStore,
    useShallow(({ prompts }) =>
      prompts
        .filter((prompt) => prompt.sessionId === sessionId && !prompt.embedded)
        .sort((a, b) => a.createdAt - b.createdAt),
    ),
  );
}

/** While mounted and enabled, the calling view shows the session's prompts. */
export function useSecretPromptClaim(sessionId: string | null | undefined, enabled: boolean): void {
  useEffect(() => {
    if (!sessionId || !enabled) return;
    const count = (step: 1 | -1) =>
      secretPromptStore.setState(({ claims }) => ({ claims: withCount(claims, sessionId, step) }));
    count(1);
    return () => count(-1);
  }, [sessionId, enabled]);
}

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
export function secretRequestFor(
  card: DecisionCard,
  prompts: readonly SecretPrompt[],
  now = Date.now(),
): SecretPrompt | null {
  const { sink, label, purpose, name } = asJsonObject(cardFact(card, 'secret'));
  const durableRequest = sink === 'vault' || sink === 'ephemeral';
  const id = durableRequest ? card.id : card.correlationId;
  if (!id) return null;
  const { sourceMachineId: machineId, sessionId, createdAtMs: createdAt, deadlineMs } = card;
  return (
    listedSecretPrompt(prompts, { id, machineId, sessionId }) ?? {
      id,
      machineId,
      sessionId,
      label: textOf(label) ?? cardTitle(card),
      purpose: textOf(purpose) ?? card.rationale ?? '',
      sink: sink === 'vault' ? 'vault' : 'ephemeral',
      name: sink === 'vault' ? textOf(name) : null,
      createdAt,
      deadlineAt: deadlineMs ?? (durableRequest ? Number.MAX_SAFE_INTEGER : now + CARD_PROMPT_VALID_MS),
      embedded: false,
      durableRequest,
    }
  );
}

export function listedSecretPrompt(
  prompts: readonly SecretPrompt[],
  { id, machineId, sessionId }: PromptPlace,
): SecretPrompt | undefined {
  return prompts.find(
    (prompt) => prompt.id === id && prompt.machineId === machineId && prompt.sessionId === sessionId,
  );
}

function textOf(value: unknown): string | null {
  return typeof value === 'string' && value ? value : null;
}
