/** Reads plugin catalogues: each at most once a minute, and in full only when it has changed. */
import { z } from 'zod';
import { withDeadline } from '@/net/abort';
import { DEFAULT_HTTP_TIMEOUT_MS } from '@/net/publicFetch';
import type { KeyValueStore } from '@/platform/keyValueStore';
import { elapsedSince } from '@/utils/clock';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { parseJson } from '@/utils/json';

export const PLUGIN_CATALOG_FRESH_MS = 60_000;
export const PLUGIN_CATALOG_TIMEOUT_MS = DEFAULT_HTTP_TIMEOUT_MS;

const STORED_KEY = 'plugin-catalog:v1:';

const StoredSchema = z.object({ body: z.unknown(), etag: z.string().min(1) });

/** Keeps the last answers over a restart. What it throws is ignored. */
export type PluginCatalogStore = Pick<KeyValueStore, 'getString' | 'set'>;

type Entry = {
  /** The parsed document. */
  body: unknown;
  etag: string | null;
  /** When the server last sent or confirmed it. */
  at: number;
};

const STALE = Number.NEGATIVE_INFINITY;

export function createPluginCatalogFetcher({
  fetch,
  store = () => null,
  now = Date.now,
  timeoutMs = PLUGIN_CATALOG_TIMEOUT_MS,
}: {
  fetch: (address: string, request: RequestInit) => Promise<Response>;
  store?: () => PluginCatalogStore | null;
  now?: () => number;
  timeoutMs?: number;
}) {
  const entries = new Map<string, Entry>();
  const running = new InflightDedupe<unknown>();
  /** Rises with each `invalidate`: an answer that was requested before it is not kept. */
  let revision = 0;

  async function load(address: string, signal: AbortSignal): Promise<unknown> {
    const requested = revision;
    const previous = entries.get(address) ?? readStored(store(), address);
    const headers: HeadersInit = previous?.etag ? { 'If-None-Match': previous.etag } : {};
    const response = await fetch(address, { cache: 'no-store', headers, signal });
    if (response.status === 304 && previous) {
      if (requested === revision) entries.set(address, { ...previous, at: now() });
      return previous.body;
    }
    if (!response.ok) throw new Error(`plugin catalog HTTP ${response.status || 'error'}`);
    const entry: Entry = { body: await response.json(), etag: response.headers.get('etag'), at: now() };
    if (requested === revision) {
      entries.set(address, entry);
      writeStored(store(), address, entry);
    }
    return entry.body;
  }

  return {
    get(address: string): Promise<unknown> {
      const known = entries.get(address);
      if (known && elapsedSince(known.at, now()) < PLUGIN_CATALOG_FRESH_MS)
        return Promise.resolve(known.body);
      return running.run(`${revision} ${address}`, () => {
        const request = new AbortController();
        return withDeadline(load(address, request.signal), timeoutMs, 'Plugin catalog fetch', () =>
          request.abort(),
        );
      });
    },

    /** The next request asks the server again, whether anything has changed. */
    invalidate(address?: string): void {
      revision += 1;
      for (const [key, entry] of entries) {
        if (address === undefined || key === address) entries.set(key, { ...entry, at: STALE });
      }
    },
  };
}

function readStored(store: PluginCatalogStore | null, address: string): Entry | undefined {
  try {
    const stored = StoredSchema.safeParse(parseJson(store?.getString(STORED_KEY + address) ?? '')).data;
    return stored?.body ? { ...stored, at: STALE } : undefined;
  } catch {
    return undefined;
  }
}

function writeStored(store: PluginCatalogStore | null, address: string, { body, etag }: Entry): void {
  if (!etag) return;
  try {
    store?.set(STORED_KEY + address, JSON.stringify({ body, etag }));
  } catch {
    // A full store costs only the next start a longer answer.
  }
}
