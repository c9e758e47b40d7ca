/**
 * The account and server that the device caches belong to. The generation lets slow writers notice that the
 * owner changed under them: they capture it before a wait and drop their result when it has moved on.
 */
const KEY_PREFIX = 'v2:';

let scope: string | null = null;
let generation = 0;

export function configureMobileCacheScope(serverUrl: string, userId: string): void {
  const next = JSON.stringify([serverUrl, userId]);
  if (next === scope) return;
  scope = next;
  generation += 1;
}

export function resetMobileCacheScope(): void {
  scope = null;
  generation += 1;
}

export function mobileCacheScope(): string | null {
  return scope;
}

export function mobileCacheGeneration(): number {
  return generation;
}

/**
 * True from a sign-out until the next sign-in: nothing may be written. A fresh launch has no scope either, but
 * there local mode keeps its caches without an account.
 */
export function mobileCacheIsSignedOut(): boolean {
  return scope === null && generation > 0;
}

export function encodeScopedKey(parts: readonly unknown[]): string {
  return KEY_PREFIX + encodeURIComponent(JSON.stringify(parts));
}

export function decodeScopedKey(key: string): unknown[] | null {
  if (!key.startsWith(KEY_PREFIX)) return null;
  try {
    const parts: unknown = JSON.parse(decodeURIComponent(key.slice(KEY_PREFIX.length)));
    return Array.isArray(parts) ? parts : null;
  } catch {
    return null;
  }
}

export function scopedMobileKey(machineId: string, sessionId: string): string | null {
  return scope === null ? null : encodeScopedKey([scope, machineId, sessionId]);
}
