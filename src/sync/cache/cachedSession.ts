/** What the device caches read of a session record; every other field is kept as it is. */
export type CachedSession = {
  id: string;
  metadata?: { machineId?: string | null; scheduledTaskPrompt?: string | null } | null;
};

/** A session record to be cached, with the momentary fields that the caches leave out. */
export type SessionToCache = CachedSession & {
  draft?: unknown;
  promptSuggestions?: unknown;
  latestUsage?: unknown;
  presence?: unknown;
  thinkingStatus?: unknown;
};
