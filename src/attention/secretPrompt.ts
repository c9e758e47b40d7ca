/** A secret that an agent asks for: the user types it for the machine, and no conversation ever holds it. */
import { z } from 'zod';
import { asJsonObject, textOf } from '@/utils/json';
import { numberOrNull, textOrNull } from '@/utils/lenient';
import { hasPassedFor, nowOf } from '@/utils/otherClocks';
import { cardFact, cardTitle, type DecisionCard } from './decisionCard';

const SINKS = ['vault', 'ephemeral'] as const;
const PREFLIGHT_STATES = ['ready', 'locked', 'uninitialized', 'review'] as const;

const nameOrNull = z.string().trim().min(1).nullable().catch(null);

const SecretPromptSchema = z.object({
  id: z.string(),
  machineId: textOrNull.transform((id) => id || null),
  sessionId: textOrNull,
  label: z.string(),
  purpose: z.string().catch(''),
  /** "ephemeral" values are handed on once and stored nowhere. */
  sink: z.enum(SINKS).catch('ephemeral'),
  /** The name under which the vault keeps it. */
  name: textOrNull,
  createdAt: numberOrNull,
  deadlineAt: numberOrNull,
  /** Shown inside a card, and so not by itself. */
  embedded: z.boolean().catch(false),
  /** The machine keeps the request until its secret is there, whatever the user says meanwhile. */
  durableRequest: z.boolean().catch(false),
  /** The conversation to which the request belongs, where that is not the one that asks. */
  ownerSessionId: nameOrNull,
  wobbaId: nameOrNull,
  ownerName: nameOrNull,
  threadName: nameOrNull,
  /** The decision card that asks for the same. */
  cardId: nameOrNull,
});

export type SecretPrompt = Omit<z.infer<typeof SecretPromptSchema>, 'createdAt' | 'deadlineAt'> & {
  createdAt: number;
  deadlineAt: number;
};

/** "review" takes no input now. */
export type SecretPromptPreflightState = (typeof PREFLIGHT_STATES)[number];

export type SecretPromptPreflight = {
  state: SecretPromptPreflightState;
  /** The computer has a vault of the earlier edition that could be imported. */
  legacyVaultAvailable: boolean;
};

type PromptPlace = Pick<SecretPrompt, 'id' | 'machineId' | 'sessionId'>;

/** How long a prompt without a deadline stays valid. */
const VALID_MS = 300_000;

/** A prompt that is made from a card has none of these. */
export const WITHOUT_OWNER = {
  ownerSessionId: null,
  wobbaId: null,
  ownerName: null,
  threadName: null,
  cardId: null,
} satisfies Partial<SecretPrompt>;

export function parseSecretPrompt(value: unknown, now = Date.now()): SecretPrompt | null {
  const { data } = SecretPromptSchema.safeParse(value);
  if (!data) return null;
  const machineNow = nowOf(data.machineId, now);
  return {
    ...data,
    createdAt: data.createdAt ?? machineNow,
    deadlineAt: data.deadlineAt ?? machineNow + VALID_MS,
  };
}

/** Null for an answer about another prompt. */
export function parseSecretPromptPreflight(
  answer: unknown,
  { id, machineId, sessionId }: PromptPlace,
): SecretPromptPreflight | null {
  const reply = asJsonObject(answer);
  const state = PREFLIGHT_STATES.find((known) => known === reply.state);
  const isAboutPrompt =
    reply.promptId === id && reply.machineId === machineId && reply.sessionId === sessionId;
  if (!state || !isAboutPrompt) return null;
  return { state, legacyVaultAvailable: state === 'uninitialized' && reply.legacyVaultAvailable === true };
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
      ...WITHOUT_OWNER,
      id,
      machineId,
      sessionId,
      label: textOf(label) || cardTitle(card),
      purpose: textOf(purpose) || (card.rationale ?? ''),
      sink: sink === 'vault' ? 'vault' : 'ephemeral',
      name: sink === 'vault' ? textOf(name) || null : null,
      createdAt,
      deadlineAt: deadlineMs ?? (durableRequest ? Number.MAX_SAFE_INTEGER : nowOf(machineId, now) + VALID_MS),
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

export function promptOwnerSession({ ownerSessionId, sessionId }: SecretPrompt): string | null {
  return ownerSessionId ?? sessionId;
}

/** The card by which the prompt can be opened. `lookup` finds the one that names the prompt. */
export function promptRequestId(
  { id, cardId, durableRequest }: SecretPrompt,
  lookup?: (promptId: string) => string | null,
): string | null {
  return cardId ?? (durableRequest ? id : (lookup?.(id) ?? null));
}

export function pruneExpired(prompts: readonly SecretPrompt[], now: number): readonly SecretPrompt[] {
  const open = prompts.filter(({ machineId, deadlineAt }) => !hasPassedFor(machineId, deadlineAt, now));
  return open.length === prompts.length ? prompts : open;
}

/** Every action but "created" means that the prompt no longer waits. */
export function reduceSecretPromptEvent(
  prompts: readonly SecretPrompt[],
  action: string,
  prompt: SecretPrompt | null,
): readonly SecretPrompt[] {
  if (!prompt) return prompts;
  const others = prompts.filter(({ id }) => id !== prompt.id);
  const isListed = others.length < prompts.length;
  if (action === 'created') return isListed ? prompts : [...prompts, prompt];
  return isListed ? others : prompts;
}
