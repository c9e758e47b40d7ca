/** What the device caches read of a session record; every other field is kept as it is. */
export type CachedSession = {
  id: string;
  metadata?: { machineId?: string | null; scheduledTaskPrompt?: string | null } | null;
};

/** A session record on its way into a cache, with the fields that belong to the moment and are left behind. */
export type SessionToCache = CachedSession & {
  draft?: unknown;
  promptSuggestions?: unknown;
  latestUsage?: unknown;
  presence?: unknown;
  thinkingStatus?: unknown;
};
