/** Fetches the version and the capabilities of a machine's daemon. */
import { z } from 'zod';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { pause } from '@/utils/pause';
import { isMachineAwayError, isUnknownMethodError } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import type { DaemonInfo } from '../store/types';

/**
 * Six pauses allow for seven attempts.
 */
export const DAEMON_HELLO_RETRY_DELAYS_MS: readonly number[] = [250, 500, 1_000, 2_000, 4_000, 8_000];

const UNKNOWN_VERSION = 'unknown';

/**
 * The fields fall back separately, so a bad version doesn't cost the capabilities. The outer
 * `catch` covers answers that are not objects.
 */
const HelloAnswerSchema = z
  .object({
    daemon_version: z.string().catch(UNKNOWN_VERSION),
    capabilities: z
      .array(z.unknown())
      .catch([])
      .transform((texts) => texts.filter((text) => typeof text === 'string')),
  })
  .catch({ daemon_version: UNKNOWN_VERSION, capabilities: [] });

/**
 * Keyed by machine id, so that simultaneous requests for one machine become one.
 */
const running = new InflightDedupe<void>();

/** Resolves when the daemon has answered or the attempts have ended. A machine that can't be reached gets no entry. */
export function fetchDaemonHello(machineId: string): Promise<void> {
  return running.run(machineId, () => sayHello(machineId));
}

async function sayHello(machineId: string): Promise<void> {
  // The final null marks the last attempt, which no pause follows.
  for (const pauseMs of [...DAEMON_HELLO_RETRY_DELAYS_MS, null]) {
    try {
      storage.getState().applyDaemonInfo(machineId, await requestHello(machineId));
      return;
    } catch (error) {
      // The error is swallowed, so callers learn of a failure only from the missing entry. A
      // machine that is away isn't asked again here.
      if (pauseMs === null || isMachineAwayError(error)) return;
      await pause(pauseMs);
    }
  }
}

async function requestHello(machineId: string): Promise<DaemonInfo> {
  try {
    const answer = HelloAnswerSchema.parse(await apiSocket.machineRPC(machineId, '__rpc.hello', {}));
    return { version: answer.daemon_version, capabilities: answer.capabilities };
  } catch (error) {
    // This error shows that a daemon did answer, but doesn't know the request. It therefore gets
    // an entry without capabilities, and no retry.
    if (!isUnknownMethodError(error)) throw error;
    return { version: UNKNOWN_VERSION, capabilities: [] };
  }
}
