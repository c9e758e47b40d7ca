/** What must not be done twice, such as a payment, although the answer to it may get lost. */
import { systemClock } from '@/utils/clock';
import { nowOf } from '@/utils/otherClocks';
import { pause } from '@/utils/pause';
import { isUnansweredChange } from '@/utils/rpcError';
import { captureAccount } from '../server/captureAccount';

/** Whoever makes the change may still be at work when the connection ends. */
const LOOK_PAUSES_MS = [0, 1_500, 3_000];
/** A look at a machine that is away takes long by itself. */
const LOOK_BUDGET_MS = 40_000;
/** How far a machine's clock may be off from what this device takes it for. */
const CLOCK_ERROR_MS = 5_000;

/**
 * Runs a change. If its answer is lost, `find` looks for the effect, and gives what the change would have answered, or
 * nothing while there is none. In that case the change fails with `UnansweredChange`, as any other does without a look.
 */
export async function withLookUp<Answer>(
  change: () => Promise<Answer>,
  find: () => Promise<Answer | null | undefined | false>,
): Promise<Answer> {
  const isSameAccount = captureAccount();
  try {
    return await change();
  } catch (failure) {
    if (!isUnansweredChange(failure)) throw failure;
    const deadline = systemClock.now() + LOOK_BUDGET_MS;
    for (const pauseMs of LOOK_PAUSES_MS) {
      if (pauseMs > 0) await pause(pauseMs);
      if (!isSameAccount() || systemClock.now() >= deadline) break;
      const found = await find().catch(() => null);
      if (found) return found;
    }
    throw failure;
  }
}

/**
 * Call it before the request, with what the app knows by then. The result says whether the machine has made something
 * since. Its time alone would take an earlier creation for the new one where its clock isn't known well.
 */
export function createdFromNow(
  machineId: string,
  known: { has(id: string): boolean },
): (id: string, createdAt: number | undefined) => boolean {
  const askedAt = nowOf(machineId) - CLOCK_ERROR_MS;
  return (id, createdAt = 0) => !known.has(id) && createdAt >= askedAt;
}
