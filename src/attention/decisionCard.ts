/** A decision card: how an agent, a persona or a tool on a machine asks a person to decide. The app holds copies. */
import { z } from 'zod';
import { t } from '@/text';
import { listOf, numberOrNull } from '@/utils/lenient';
import { hasPassedFor } from '@/utils/otherClocks';
import { type DecisionCardKind, isCardKind } from './cardKinds';

const STATUSES = ['pending', 'answered', 'expired', 'invalidated', 'withdrawn'] as const;

export type DecisionCardStatus = (typeof STATUSES)[number];
type DecisionCardOption = { id: string; label: string };
type DecisionCardFact = { kind: string; label: string; value: unknown };
export type CardAnswer = { choiceIds: readonly string[]; note: string | null };

export type DecisionCard = {
  id: string;
  version: number;
  kind: DecisionCardKind;
  status: DecisionCardStatus;
  sessionId: string | null;
  wobbaId: string | null;
  /** The user shelved it. */
  later: boolean;
  parked: boolean;
  /** It expires at its deadline. */
  blocking: boolean;
  createdAtMs: number;
  deadlineMs: number | null;
  correlationId: string | null;
  sourceMachineId: string | null;
  /** Null when the machine gave none: `cardTitle` then words one in the current language. */
  title: string | null;
  rationale: string | null;
  options: readonly DecisionCardOption[];
  facts: readonly DecisionCardFact[];
  draftAction: unknown;
  endedByContinuation: boolean;
  answer: (CardAnswer & { answeredBy: string }) | null;
};

/** The note with which a machine closes a card because the user went on with the conversation. */
export const CONTINUED_REASON = '用户继续了对话，未批准';

const text = z.string().min(1).nullable().catch(null);
const flag = z.boolean().catch(false);
const anyAsText = z
  .unknown()
  .optional()
  .transform((value) => String(value ?? ''));

const WireCardSchema = z.object({
  id: z.string().min(1),
  version: z.number().catch(0),
  kind: text,
  producer: text,
  status: text,
  sessionId: text,
  wobbaId: text,
  later: flag,
  parked: flag,
  blocking: flag,
  createdAtMs: z.number().catch(0),
  deadlineMs: numberOrNull,
  correlationId: text,
  sourceMachineId: text,
  title: text,
  proposal: z
    .object({ suggestion: text, rationale: text, draftAction: z.unknown().optional() })
    .nullable()
    .catch(null),
  options: listOf(z.object({ id: z.string().min(1), label: text })),
  facts: listOf(z.object({ kind: anyAsText, label: anyAsText, value: z.unknown().default(undefined) })),
  answer: z
    .object({ choiceIds: listOf(z.string()), note: text, answeredBy: z.string().catch('') })
    .nullable()
    .catch(null),
});

export function parseDecisionCard(value: unknown): DecisionCard | null {
  const { data } = WireCardSchema.safeParse(value);
  if (!data) return null;
  const { kind, producer, status, title, proposal, options, answer, ...card } = data;
  const endedByContinuation = answer?.answeredBy === 'system' && answer.note === CONTINUED_REASON;
  const namedKind = kind ?? (producer === 'permission' ? producer : 'unknown');
  return {
    ...card,
    kind: isCardKind(namedKind) ? namedKind : 'unknown',
    status: STATUSES.find((known) => known === (status ?? 'pending')) ?? 'invalidated',
    title: proposal?.suggestion ?? title,
    rationale: proposal?.rationale ?? null,
    options: options.map(({ id, label }) => ({ id, label: label ?? id })),
    draftAction: proposal?.draftAction ?? null,
    endedByContinuation,
    // The note would pass for the user's own words.
    answer: answer && endedByContinuation ? { ...answer, note: null } : answer,
  };
}

export function cardTitle(card: DecisionCard): string {
  return card.title ?? t('i18nWobba.decisionNeeded');
}

/** The value of the card's first fact of this kind. */
export function cardFact(card: DecisionCard, kind: string): unknown {
  return card.facts.find((fact) => fact.kind === kind)?.value;
}

/** A shelved card that expired stays in the user's list, where it can be refreshed. */
export function isLive({ status, later }: DecisionCard): boolean {
  return status === 'pending' || (status === 'expired' && later);
}

/** The order in which cards wait: the oldest first. */
export function byQueueOrder(a: DecisionCard, b: DecisionCard): number {
  return a.createdAtMs - b.createdAtMs || a.id.localeCompare(b.id);
}

/** Whether time alone can change what the card asks of the user. */
export function canExpire({ status, blocking, deadlineMs }: DecisionCard): boolean {
  return status === 'pending' && blocking && deadlineMs !== null && deadlineMs > 0;
}

/** True from the deadline on, even before the machine reports it. */
export function isEffectivelyExpired(card: DecisionCard, nowMs: number): boolean {
  const { status, deadlineMs, sourceMachineId } = card;
  if (status !== 'pending') return status === 'expired';
  return canExpire(card) && deadlineMs !== null && hasPassedFor(sourceMachineId, deadlineMs, nowMs);
}

export function withFetchedMachine(card: DecisionCard, machineId: string | null): DecisionCard {
  return card.sourceMachineId || !machineId ? card : { ...card, sourceMachineId: machineId };
}

/** Null unless the value is the requested card, from the requested machine. */
export function resolveFetchedDecisionCard(
  value: unknown,
  machineId: string | null,
  expectedId?: string,
): DecisionCard | null {
  const parsed = parseDecisionCard(value);
  if (!parsed || (expectedId && parsed.id !== expectedId)) return null;
  const card = withFetchedMachine(parsed, machineId);
  return machineId && card.sourceMachineId !== machineId ? null : card;
}
