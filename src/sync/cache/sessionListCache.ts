/** Each machine's session list as it was last fetched, shown at the next start until the machine answers. */
import { z } from 'zod';
import type { CachedSession, SessionToCache } from './cachedSession';
import { decodeScopedKey, encodeScopedKey, mobileCacheScope } from './cacheScope';
import { createDatedStore } from './datedStore';

const LIST_VALID_FOR_MS = 30 * 24 * 60 * 60 * 1000;
const LIST_MAX_LENGTH = 4_194_304;
const LIST_KEY_PART = 'session-list';
const CHANGE_KEY_PART = 'changed-session';
const TASK_PROMPT_MAX_LENGTH = 80;

const store = createDatedStore({
  id: 'session-list-cache',
  schema: z.object({ savedAt: z.number(), sessions: z.array(z.unknown()) }),
  validForMs: LIST_VALID_FOR_MS,
  maxLength: LIST_MAX_LENGTH,
  // A list that no longer fits must not leave an older one to be shown.
  whenTooLong: 'delete-old',
});

const storedRowSchema = z.object({ id: z.string(), metadata: z.object({ machineId: z.string() }) });

/** The lasting fields of a session. Whether it was busy at the time of the save means nothing at the next start. */
export function rowForCache(
  session: SessionToCache,
): CachedSession & { thinking: boolean; thinkingAt: number } {
  const { draft, promptSuggestions, latestUsage, presence, thinkingStatus, ...row } = session;
  const prompt = row.metadata?.scheduledTaskPrompt;
  const metadata = prompt && {
    ...row.metadata,
    scheduledTaskPrompt: prompt.slice(0, TASK_PROMPT_MAX_LENGTH),
  };
  return { ...row, ...(metadata && { metadata }), thinking: false, thinkingAt: 0 };
}

/** `savedAt` is the time of the request: its answer may lack what the user has changed since. */
export function saveSessionListCache(
  machineId: string,
  sessions: readonly SessionToCache[],
  savedAt = Date.now(),
): void {
  const key = listKey(machineId);
  if (key === null) return;
  store.write(key, { savedAt, sessions: sessions.map(rowForCache) });
  for (const change of changesOf(machineId)) if (change.savedAt < savedAt) store.delete(change.key);
}

/** Saves a session that the user has changed: the next start would otherwise show it as in its machine's last list. */
export function saveChangedSession(session: SessionToCache, savedAt = Date.now()): void {
  const scope = mobileCacheScope();
  const machineId = session.metadata?.machineId;
  if (scope === null || !machineId) return;
  const key = encodeScopedKey([scope, CHANGE_KEY_PART, machineId, session.id]);
  store.write(key, { savedAt, sessions: [rowForCache(session)] });
}

export function loadSessionListCache(machineId: string, now = Date.now()): CachedSession[] | null {
  const key = listKey(machineId);
  const list = key === null ? null : store.read(key, now);
  if (!list) return null;
  const isRow = (row: unknown) => isRowOf(row, machineId);
  const changes = changesOf(machineId).filter(({ savedAt }) => savedAt >= list.savedAt);
  const changed = new Map(
    changes.flatMap(({ sessions }) => sessions.filter(isRow).map((row) => [row.id, row])),
  );
  return list.sessions.filter(isRow).map((row) => changed.get(row.id) ?? row);
}

export function cachedSessionListMachineIds(): string[] {
  const scope = mobileCacheScope();
  if (scope === null) return [];
  return store.keys().flatMap((key) => {
    const [keyScope, kind, machineId, ...rest] = decodeScopedKey(key) ?? [];
    const isList = keyScope === scope && kind === LIST_KEY_PART && rest.length === 0;
    return isList && typeof machineId === 'string' && machineId ? [machineId] : [];
  });
}

export function clearSessionListCache(): void {
  store.clear();
}

function listKey(machineId: string): string | null {
  const scope = mobileCacheScope();
  return scope !== null && machineId ? encodeScopedKey([scope, LIST_KEY_PART, machineId]) : null;
}

function changesOf(machineId: string) {
  return store.keys().flatMap((key) => {
    const [scope, kind, id] = decodeScopedKey(key) ?? [];
    const isChange = scope === mobileCacheScope() && kind === CHANGE_KEY_PART && id === machineId;
    const change = isChange && store.read(key);
    return change ? [{ key, ...change }] : [];
  });
}

function isRowOf(row: unknown, machineId: string): row is CachedSession {
  const read = storedRowSchema.safeParse(row);
  return read.success && read.data.metadata.machineId === machineId;
}
