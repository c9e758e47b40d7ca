/**
 * The signed-in user's own keys for managed models. They are fetched ahead of use, kept on the device and handed to the
 * daemon beside the app, which uses them.
 */
import { z } from 'zod';
import { withDeadline } from '@/net/abort';
import { insideDesktopHost, invokeDesktopHost } from '@/platform/desktopHost';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { openSecretStore } from '@/platform/secretStore';
import { rpcCall } from '@/rpc/client';
import { parseJson } from '@/utils/json';
import { lenient, optionalText, textOrNull } from '@/utils/lenient';
import { frontendLog } from '@/utils/tauri';
import { requireServerUrl } from '../server/serverConfig';
import { authedFetch } from './authedFetch';

const STORE_KEY = 'managed_llm_keys_v1';
const DEFAULT_PROVIDER = '4sapi';
/** Short, since signing out waits for it. */
const HAND_OVER_TIMEOUT_MS = 5_000;

const IssuedKeySchema = z.object({
  key: z.string().min(1),
  hash: textOrNull,
  /** The router that takes the key. */
  provider: optionalText,
  family: optionalText,
  group: textOrNull,
  baseUrl: textOrNull,
  apiFormat: textOrNull,
});
const KeyRecordSchema = IssuedKeySchema.extend({
  provider: z.string(),
  family: z.string(),
  fetchedAtMs: z.number(),
});

export type ManagedLlmKeyRecord = z.infer<typeof KeyRecordSchema>;
type KeyRecords = Record<string, ManagedLlmKeyRecord>;

const StoredSchema = z.object({ records: z.record(z.string(), KeyRecordSchema).catch({}) });
const BatchSchema = z.object({ records: z.record(z.string(), lenient(IssuedKeySchema)).catch({}) });

let cached: KeyRecords | null = null;
let running: Promise<void> | null = null;

/** A call while keys are being fetched waits for those. A family without a new key keeps the one it has. */
export function prefetchManagedLlmKeys(families: readonly string[]): Promise<void> {
  if (running) return running;
  const run: Promise<void> = fetchKeys(families, () => running === run).finally(() => {
    if (running === run) running = null;
  });
  running = run;
  return run;
}

/** Keys that are still being fetched belong to the previous user, and are dropped when they arrive. */
export async function clearManagedLlmKeys(): Promise<void> {
  running = null;
  cached = {};
  openSecretStore().delete(STORE_KEY);
  await handOver({ records: {}, clear: true });
}

async function fetchKeys(families: readonly string[], isWanted: () => boolean): Promise<void> {
  const known = cached ?? readStored();
  const issued = await issueKeys(families);
  if (!isWanted()) return;
  const records = { ...known, ...issued };
  cached = records;
  openSecretStore().set(STORE_KEY, JSON.stringify({ records }));
  await handOver({ records });
}

function readStored(): KeyRecords {
  const stored = parseJson(openSecretStore().getString(STORE_KEY) ?? '');
  return StoredSchema.safeParse(stored).data?.records ?? {};
}

async function issueKeys(families: readonly string[]): Promise<KeyRecords> {
  const response = await post('issue-batch', { families });
  // Older servers issue one key at a time.
  if (response.status === 404) return issueOneByOne(families);
  if (!response.ok) throw new Error(`issue managed LLM keys batch: ${await refusalOf(response)}`);
  const served = BatchSchema.parse(await response.json()).records;
  return Object.fromEntries(
    families.flatMap((family) => {
      const issued = Object.hasOwn(served, family) ? served[family] : undefined;
      return issued ? [[family, asRecord(family, issued)]] : [];
    }),
  );
}

async function issueOneByOne(families: readonly string[]): Promise<KeyRecords> {
  const records: KeyRecords = {};
  for (const family of families) {
    try {
      records[family] = await issueKey(family);
    } catch {
      // Without the refusal's text, which may quote a key.
      frontendLog(`The server issued no managed model key for ${family}`, 'warn');
    }
  }
  return records;
}

async function issueKey(family: string): Promise<ManagedLlmKeyRecord> {
  const failure = `issue managed LLM key ${family}`;
  const response = await post('issue', { family });
  if (!response.ok) throw new Error(`${failure}: ${await refusalOf(response)}`);
  const { data: issued } = IssuedKeySchema.safeParse(await response.json());
  if (!issued) throw new Error(`${failure}: empty key`);
  return asRecord(family, issued);
}

function asRecord(family: string, issued: z.infer<typeof IssuedKeySchema>): ManagedLlmKeyRecord {
  return {
    ...issued,
    provider: issued.provider || DEFAULT_PROVIDER,
    family: issued.family || family,
    fetchedAtMs: Date.now(),
  };
}

function post(operation: string, body: object): Promise<Response> {
  return authedFetch(`${requireServerUrl()}/v1/openrouter/subkey/${operation}`, {
    method: 'POST',
    repeatable: true,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
}

async function refusalOf(response: Response): Promise<string> {
  return `HTTP ${response.status} ${await response.text().catch(() => '')}`;
}

/** Never fails: the device can use the keys even if the daemon doesn't accept them. */
async function handOver(keys: { records: KeyRecords; clear?: boolean }): Promise<void> {
  if (!hasLocalDaemon()) return;
  const handing = insideDesktopHost()
    ? invokeDesktopHost('norvo_managed_llm_keys_save', { args: keys })
    : rpcCall('managed-llm-keys-save', keys);
  try {
    await withDeadline(handing, HAND_OVER_TIMEOUT_MS, 'Handing over the managed model keys');
  } catch {
    frontendLog('The daemon did not take the managed model keys', 'warn');
  }
}
