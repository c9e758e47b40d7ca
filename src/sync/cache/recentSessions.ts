/** Snapshots of the sessions opened last, so that one that is in no session list yet still opens at once. */
import { z } from 'zod';
import type { KeyValueStore } from '@/platform/keyValueStore';
import { jsonStart } from '@/utils/json';
import type { CachedSession, SessionToCache } from './cachedSession';
import { mobileCacheIsSignedOut, mobileCacheScope } from './cacheScope';
import { quietStore } from './openStoreOnce';

export const RECENT_SESSION_SNAPSHOT_LIMIT = 30;

const SNAPSHOT_MAX_LENGTH = 65_536;
const LIST_KEY = 'recent-sessions-v1';

/**
 * Entries whose outer id differs from their session's id are rejected: lookups match on the outer
 * id but return the inner session.
 */
const recentSessionSchema = z
  .object({ id: z.string(), savedAt: z.number(), session: z.looseObject({ id: z.string() }) })
  .refine((entry) => entry.session.id === entry.id);

type RecentSession = { id: string; savedAt: number; session: CachedSession };

const withStore = quietStore('recent-session-snapshots');

/**
 * Puts the session at the front of the list and drops its earlier entry for the same machine, so
 * position gives the order of opening.
 */
export function rememberRecentSession(session: SessionToCache, savedAt = Date.now()): void {
  const machineId = session.metadata?.machineId;
  // A machine is required because isSession treats a missing one as a match for any machine: the
  // filter below would then drop the same id on other machines too. The sign-out check is separate
  // because a null scope alone also stands for local mode.
  if (!session.id || !machineId || mobileCacheIsSignedOut()) return;
  const { draft, promptSuggestions, latestUsage, ...snapshot } = session;
  withStore((store) => {
    // Returning here leaves the stored list untouched.
    if (jsonStart(snapshot, SNAPSHOT_MAX_LENGTH).length > SNAPSHOT_MAX_LENGTH) return;
    const others = readList(store).filter((entry) => !isSession(entry, session.id, machineId));
    writeList(store, [{ id: session.id, savedAt, session: snapshot }, ...others]);
  });
}

/** Null when the id is ambiguous: two machines can have sessions with the same id. */
export function loadRecentSession(sessionId: string, machineId?: string): CachedSession | null {
  const entries = withStore(readList) ?? [];
  const found = entries.filter((entry) => isSession(entry, sessionId, machineId));
  // With s1 stored for laptop and desktop, a call without a machine finds two entries and returns
  // null; with 'desktop' it finds one.
  return found.length === 1 ? (found[0]?.session ?? null) : null;
}

export function forgetRecentSession(sessionId: string): void {
  withStore((store) => {
    const entries = readList(store);
    const kept = entries.filter((entry) => entry.id !== sessionId);
    if (kept.length < entries.length) writeList(store, kept);
  });
}

/**
 * Newest first; an id remembered for two machines appears twice.
 */
export function recentSessionIds(): string[] {
  return withStore(readList)?.map((entry) => entry.id) ?? [];
}

/**
 * Clears the lists of all accounts, not just the current scope's.
 */
export function clearRecentSessionSnapshots(): void {
  withStore((store) => store.clearAll());
}

function isSession(entry: RecentSession, sessionId: string, machineId?: string): boolean {
  return entry.id === sessionId && (!machineId || entry.session.metadata?.machineId === machineId);
}

function listKey(): string {
  const scope = mobileCacheScope();
  return scope === null ? LIST_KEY : `${LIST_KEY}:${scope}`;
}

/**
 * Checks entries one by one, so a malformed one doesn't cost the others. It disappears from the
 * store with the next write, which saves only what was read here.
 */
function readList(store: KeyValueStore): RecentSession[] {
  try {
    const stored: unknown = JSON.parse(store.getString(listKey()) ?? '[]');
    return Array.isArray(stored) ? stored.filter(isRecentSession) : [];
  } catch {
    // The next remembered session starts a new list.
    return [];
  }
}

function isRecentSession(entry: unknown): entry is RecentSession {
  return recentSessionSchema.safeParse(entry).success;
}

/**
 * Cuts from the end, which drops the oldest entries only because callers keep the newest first.
 */
function writeList(store: KeyValueStore, entries: readonly RecentSession[]): void {
  store.set(listKey(), JSON.stringify(entries.slice(0, RECENT_SESSION_SNAPSHOT_LIMIT)));
}
