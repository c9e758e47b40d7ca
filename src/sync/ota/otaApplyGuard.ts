/**
 * Remembers which update a restart was about to apply. When the app comes back without it, that update has failed, and
 * it is no longer forced: the user would be sent from one restart to the next.
 */
import { elapsedSince } from '@/utils/clock';
import { isJsonObject, parseJson } from '@/utils/json';

export type OtaGuardState = {
  /** The update, and when the restart into it began. */
  pending: { updateId: string; at: number } | null;
  /** How often each update failed to apply, in the order of their first failures. */
  failures: ReadonlyMap<string, number>;
};

export const EMPTY_GUARD: OtaGuardState = { pending: null, failures: new Map() };

/** A restart that long ago says nothing of the update any more. */
export const PENDING_TTL_MS = 24 * 60 * 60 * 1000;
const FAILURES_KEPT = 20;

type UpdateId = string | null | undefined;

export function applyFailedBefore({ failures }: OtaGuardState, updateId: UpdateId): boolean {
  return failures.has(normalizeId(updateId));
}

export function markApplying(state: OtaGuardState, updateId: UpdateId, at: number): OtaGuardState {
  const id = normalizeId(updateId);
  return id ? { ...state, pending: { updateId: id, at } } : state;
}

/** `failedId` names the update without which the app came back. */
export function settleOnLaunch(
  state: OtaGuardState,
  runningId: UpdateId,
  now: number,
): { state: OtaGuardState; failedId: string | null } {
  const { pending } = state;
  if (!pending) return { state, failedId: null };
  const { updateId, at } = pending;
  const failures = new Map(state.failures);
  const isApplied = updateId === normalizeId(runningId);
  if (isApplied) failures.delete(updateId);
  if (isApplied || elapsedSince(at, now) > PENDING_TTL_MS)
    return { state: { pending: null, failures }, failedId: null };
  failures.set(updateId, (failures.get(updateId) ?? 0) + 1);
  return {
    state: { pending: null, failures: new Map([...failures].slice(-FAILURES_KEPT)) },
    failedId: updateId,
  };
}

export function parseGuardState(text: string | null | undefined): OtaGuardState {
  const stored = parseJson(text);
  if (!isJsonObject(stored)) return EMPTY_GUARD;
  return { pending: readPending(stored.pending), failures: readFailures(stored.failures) };
}

export function guardStateText({ pending, failures }: OtaGuardState): string {
  return JSON.stringify({ pending, failures: Object.fromEntries(failures) });
}

function readPending(stored: unknown): OtaGuardState['pending'] {
  const { updateId, at } = isJsonObject(stored) ? stored : {};
  return typeof updateId === 'string' && typeof at === 'number'
    ? { updateId: normalizeId(updateId), at }
    : null;
}

function readFailures(stored: unknown): OtaGuardState['failures'] {
  const failures = new Map<string, number>();
  for (const [id, count] of Object.entries(isJsonObject(stored) ? stored : {})) {
    if (typeof count === 'number' && count > 0) failures.set(normalizeId(id), count);
  }
  return failures;
}

function normalizeId(id: UpdateId): string {
  return id?.trim().toLowerCase() ?? '';
}
