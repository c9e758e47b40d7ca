/** Screens ask for the same file's stat in bursts: one call serves them all, and a sure answer serves for a while. */
import { elapsedSince } from '@/utils/clock';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { RecentMap } from '@/utils/RecentMap';

export const SESSION_FILE_STAT_TTL_MS = 30_000;
export const SESSION_FILE_STAT_CACHE_MAX = 256;

/** What a machine says of a session's file. */
export type SessionFileStat = {
  success: boolean;
  size?: number;
  mtimeMs?: number;
  mime?: string;
  error?: string;
};

const SURE_FAILURE = /cannot resolve|not a regular file|no such file|not found|failed to stat/i;

/** The file is not there. Any other failure says nothing about it. */
export function saysFileIsMissing({ success, error }: SessionFileStat): boolean {
  return !success && SURE_FAILURE.test(error ?? '');
}

/** A call that merely failed is made again. */
export function isCacheableSessionFileStat(stat: SessionFileStat): boolean {
  const { success, size, mtimeMs } = stat;
  return success ? typeof size === 'number' && typeof mtimeMs === 'number' : saysFileIsMissing(stat);
}

export function createSessionFileStatCoalescer({
  ttlMs = SESSION_FILE_STAT_TTL_MS,
  maxEntries = SESSION_FILE_STAT_CACHE_MAX,
  now = Date.now,
  scopeKey = (sessionId: string, path: string) => JSON.stringify([sessionId, path]),
} = {}) {
  const answers = new RecentMap<string, { answer: SessionFileStat; at: number }>(maxEntries);
  const inFlight = new InflightDedupe<SessionFileStat>();
  let clears = 0;

  const ask = (key: string, fetch: () => Promise<SessionFileStat>) => {
    const startedAfter = clears;
    return fetch().then((answer) => {
      if (clears === startedAfter && isCacheableSessionFileStat(answer)) {
        answers.set(key, { answer, at: now() });
      }
      return answer;
    });
  };

  return {
    /** Every caller gets a record of its own. */
    async run(
      sessionId: string,
      path: string,
      fetch: () => Promise<SessionFileStat>,
      { fresh = false } = {},
    ): Promise<SessionFileStat> {
      const key = scopeKey(sessionId, path);
      const cached = answers.get(key);
      if (!fresh && cached && elapsedSince(cached.at, now()) < ttlMs) return { ...cached.answer };
      answers.delete(key);
      return { ...(await inFlight.run(key, () => ask(key, fetch))) };
    },
    /** Calls under way still answer those who wait for them. */
    clear(): void {
      clears += 1;
      answers.clear();
      inFlight.clear();
    },
    size: () => answers.size,
    inflightCount: () => inFlight.size(),
  };
}
