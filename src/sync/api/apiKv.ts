/** The account's key-value store on the server, which all its devices share. A write names the version that it replaces. */
import { z } from 'zod';
import { listOf } from '@/utils/lenient';
import { isServerAvailable } from '../server/serverConfig';
import { askServer, askServerIfSignedIn } from './askServer';

const KEYS_MAX = 100;
/** The version of a key that doesn't exist yet. */
const NEW_KEY_VERSION = -1;

const KvItemSchema = z.object({ key: z.string(), value: z.string(), version: z.number() });
const KvListSchema = z.object({ items: listOf(KvItemSchema) });
const KvValuesSchema = z.object({ values: z.array(z.unknown()) });
const KvAcceptedSchema = z.object({
  success: z.literal(true),
  results: z.array(z.object({ key: z.string(), version: z.number() })),
});
const KvRefusedSchema = z.object({
  success: z.literal(false),
  /** Each with the server's current version and value; without a value if the key doesn't exist. */
  errors: z.array(
    z.object({ key: z.string(), error: z.string(), version: z.number(), value: z.string().nullish() }),
  ),
});

export type KvItem = z.infer<typeof KvItemSchema>;
/** A null value deletes the key. */
export type KvMutation = { key: string; value: string | null; version: number };
export type KvMutateResult = z.infer<typeof KvAcceptedSchema> | z.infer<typeof KvRefusedSchema>;

export async function kvGet(key: string): Promise<KvItem | null> {
  if (!isServerAvailable()) return null;
  return askServerIfSignedIn<KvItem | null>(
    `/v1/kv/${encodeURIComponent(key)}`,
    {
      failure: 'Failed to get KV value',
      refusals: { 404: () => null },
      read: (answer) => KvItemSchema.parse(answer),
    },
    null,
  );
}

export async function kvList(
  options: { prefix?: string; limit?: number } = {},
): Promise<{ items: KvItem[] }> {
  if (!isServerAvailable()) return { items: [] };
  const { prefix, limit } = options;
  const query = new URLSearchParams({
    ...(prefix && { prefix }),
    ...(limit !== undefined && { limit: String(limit) }),
  }).toString();
  return askServerIfSignedIn(
    query ? `/v1/kv?${query}` : '/v1/kv',
    { failure: 'Failed to list KV items', read: (answer) => KvListSchema.parse(answer) },
    { items: [] },
  );
}

export async function kvGetByPrefix(prefix: string, limit = 100): Promise<KvItem[]> {
  return (await kvList({ prefix, limit })).items;
}

export async function kvBulkGet(keys: readonly string[]): Promise<{ values: unknown[] }> {
  if (keys.length === 0 || !isServerAvailable()) return { values: [] };
  if (keys.length > KEYS_MAX) throw new Error('Cannot bulk get more than 100 keys at once');
  return askServerIfSignedIn(
    '/v1/kv/bulk',
    {
      repeatable: true,
      failure: 'Failed to bulk get KV values',
      body: { keys },
      read: (answer) => KvValuesSchema.parse(answer),
    },
    { values: [] },
  );
}

/**
 * Writes all of them or none. A refusal is an answer: another device wrote first. Without a server every write is accepted,
 * so that callers continue with their data in memory.
 */
export async function kvMutate(mutations: readonly KvMutation[]): Promise<KvMutateResult> {
  if (mutations.length === 0) return { success: true, results: [] };
  if (!isServerAvailable()) {
    const results = mutations.map(({ key, version }) => ({ key, version: Math.max(version + 1, 0) }));
    return { success: true, results };
  }
  if (mutations.length > KEYS_MAX) throw new Error('Cannot mutate more than 100 keys at once');
  return askServer<KvMutateResult>('/v1/kv', {
    // Each write names the version that it replaces.
    repeatable: true,
    failure: 'Failed to mutate KV values',
    body: { mutations },
    refusals: { 409: (answer) => KvRefusedSchema.parse(answer) },
    read: (answer) => KvAcceptedSchema.parse(answer),
  });
}

/** Resolves to the key's new version. */
export async function kvSet(key: string, value: string, version = NEW_KEY_VERSION): Promise<number> {
  return mutateKey({ key, value, version }, 'Failed to set key');
}

export async function kvDelete(key: string, version: number): Promise<void> {
  await mutateKey({ key, value: null, version }, 'Failed to delete key');
}

async function mutateKey(mutation: KvMutation, failure: string): Promise<number> {
  const answer = await kvMutate([mutation]);
  if (answer.success) return answer.results[0]?.version ?? mutation.version;
  const refusal = answer.errors[0];
  throw new Error(`${failure} "${mutation.key}": ${refusal?.error} (current version: ${refusal?.version})`);
}
