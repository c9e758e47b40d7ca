/** Whether a session that the app doesn't have exists, on which machine, and what its screen shows meanwhile. */
import { elapsedSince } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';

export const SESSION_UNREACHABLE_AFTER_MS = 15_000;

const RETRY_BASE_MS = 1_000;
const RETRY_MAX_MS = 30_000;

/** One machine's answer. `machineId` is null if there was no machine to ask. */
export type SessionProbeResult =
  | { kind: 'found'; machineId: string; session: Record<string, unknown> }
  | { kind: 'notFound'; machineId: string }
  | { kind: 'unknown'; machineId: string | null; reason: string };

export type MissingSessionView = 'resolving' | 'deleted' | 'unreachable';

/** Reads a machine's answer to "get-session". */
export function classifyGetSessionPayload(machineId: string, payload: unknown): SessionProbeResult {
  if (!isJsonObject(payload)) return { kind: 'unknown', machineId, reason: 'malformed get-session payload' };
  const { success, session, error } = payload;
  if (success === true) {
    return isJsonObject(session) ? { kind: 'found', machineId, session } : { kind: 'notFound', machineId };
  }
  const reason = typeof error === 'string' ? error : 'unrecognized get-session payload';
  if (success === false && /not found/i.test(reason)) return { kind: 'notFound', machineId };
  return { kind: 'unknown', machineId, reason };
}

/**
 * Asks one machine after the other until one has the session. It is gone only when all of them say so: a machine
 * that could not answer leaves it unknown.
 */
export async function resolveSessionAcrossMachines<M extends { id: string }>({
  sessionId,
  machines,
  explicitMachineId,
  preferredMachineId,
  localMachineId,
  isOnline,
  probe,
}: {
  sessionId: string;
  /** In display order. */
  machines: readonly M[];
  /** The only one to ask. */
  explicitMachineId?: string | null;
  preferredMachineId?: string | null;
  localMachineId?: string | null;
  isOnline: (machine: M) => boolean;
  probe: (machineId: string, sessionId: string) => Promise<SessionProbeResult>;
}): Promise<SessionProbeResult> {
  const ask = (machineId: string) =>
    probe(machineId, sessionId).catch(
      (error: unknown): SessionProbeResult => ({ kind: 'unknown', machineId, reason: errorText(error) }),
    );
  if (explicitMachineId) return ask(explicitMachineId);

  const listed = [...machines.filter(({ id }) => id === preferredMachineId), ...machines.filter(isOnline)];
  let unknown: SessionProbeResult | null = null;
  let notFound: SessionProbeResult | null = null;
  for (const machineId of new Set([localMachineId, ...listed.map(({ id }) => id)])) {
    if (!machineId) continue;
    const result = await ask(machineId);
    if (result.kind === 'found') return result;
    if (result.kind === 'notFound') notFound = result;
    else unknown ??= result;
  }
  return unknown ?? notFound ?? { kind: 'unknown', machineId: null, reason: 'no reachable machine' };
}

/** The pause after the given number of fruitless attempts, counted from 0. */
export function retryDelayMs(attempt: number): number {
  return Math.min(RETRY_MAX_MS, RETRY_BASE_MS * 2 ** Math.max(0, attempt));
}

export function missingSessionView({
  lastResult,
  unknownSinceMs,
  nowMs,
}: {
  lastResult: SessionProbeResult['kind'] | null;
  /** When the first of the unknown results came in. */
  unknownSinceMs: number | null;
  nowMs: number;
}): MissingSessionView {
  if (lastResult === 'notFound') return 'deleted';
  const isNew = unknownSinceMs === null || elapsedSince(unknownSinceMs, nowMs) < SESSION_UNREACHABLE_AFTER_MS;
  return isNew ? 'resolving' : 'unreachable';
}
