/** The plan and the artifacts that a session showed last, for the first paint. */
import { z } from 'zod';
import { decodeScopedKey, mobileCacheScope, resetMobileCacheScope, scopedMobileKey } from './cacheScope';
import { createDatedStore } from './datedStore';

const PROJECTION_VALID_FOR_MS = 7 * 24 * 60 * 60 * 1000;
/**
 * Counted in characters of the JSON text. A longer projection isn't written, and the one stored
 * before it stays.
 */
const PROJECTION_MAX_LENGTH = 131_072;
const PROJECTION_LIMIT = 30;

/**
 * Only the time is required; a stored record that doesn't fit is deleted when it is read.
 */
const displayProjectionSchema = z.object({
  plan: z.unknown().optional(),
  artifacts: z.array(z.unknown()).optional(),
  savedAt: z.number(),
});

export type DisplayProjection = z.infer<typeof displayProjectionSchema>;

const store = createDatedStore({
  id: 'mobile-display-projections',
  schema: displayProjectionSchema,
  validForMs: PROJECTION_VALID_FOR_MS,
  maxLength: PROJECTION_MAX_LENGTH,
});

export function loadMobileProjection(machineId: string, sessionId: string): DisplayProjection | null {
  // No key exists without a machine id or while no account is configured; loading then gives null
  // and saving does nothing.
  const key = machineId ? scopedMobileKey(machineId, sessionId) : null;
  return key === null ? null : store.read(key);
}

export function saveMobileProjection(
  machineId: string,
  sessionId: string,
  projection: Omit<DisplayProjection, 'savedAt'>,
): void {
  const key = machineId ? scopedMobileKey(machineId, sessionId) : null;
  if (key === null) return;
  store.write(key, { ...projection, savedAt: Date.now() });
  // The limit holds for the whole store, so the projections of all accounts and machines compete
  // for the 30 places.
  store.trim(PROJECTION_LIMIT);
}

export function forgetMobileProjection(sessionId: string): void {
  const scope = mobileCacheScope();
  if (scope === null) return;
  for (const key of store.keys()) {
    const parts = decodeScopedKey(key);
    // Keys hold scope, machine and session in this order. The machine is not compared, so the
    // session is forgotten on each of them.
    if (parts?.[0] === scope && parts[2] === sessionId) store.delete(key);
  }
}

/** Frees the space without a sign-out. */
export function purgeMobileProjections(): void {
  store.clear();
}

/** Also ends the cache scope, so that pending writes of its generation are dropped. */
export function clearMobileProjectionCache(): void {
  resetMobileCacheScope();
  store.clear();
}
