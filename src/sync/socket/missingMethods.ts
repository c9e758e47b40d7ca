/**
 * Remembers the operations that an old daemon lacks, so that a screen that calls one repeatedly waits for the refusal only
 * once. The memory is short, since the daemon may be updated.
 */

import { elapsedSince } from '@/utils/clock';
import { isUnknownMethodError } from '@/utils/rpcError';

const MISSING_METHOD_MEMORY_MS = 10_000;

class MissingMethodMemory {
  private readonly refusals = new Map<string, { error: unknown; at: number }>();

  /** The error with which the call would fail, or undefined. */
  recall(machineId: string, method: string): unknown {
    const refusal = this.refusals.get(keyOf(machineId, method));
    if (!refusal || elapsedSince(refusal.at) >= MISSING_METHOD_MEMORY_MS) return undefined;
    return refusal.error;
  }

  noteFailure(machineId: string, method: string, error: unknown): void {
    if (!isUnknownMethodError(error)) return;
    this.refusals.set(keyOf(machineId, method), { error, at: Date.now() });
  }

  clear(): void {
    this.refusals.clear();
  }
}

export const missingMethods = new MissingMethodMemory();

function keyOf(machineId: string, method: string): string {
  return `${machineId}:${method}`;
}
