/** What the connected server says about itself in its public edition document, and what follows from it. */
import { z } from 'zod';
import { publicFetch } from '@/net/publicFetch';
import { getServerUrl } from '@/sync/server/serverConfig';
import { getOfficialCloudRegion } from '@/sync/server/serverRegion';
import { elapsedSince } from '@/utils/clock';
import { lenient, textOrNull } from '@/utils/lenient';
import { clientEdition } from './editionFeatures';
import type { EditionFeatures } from './editions';

const CACHE_MAX_AGE_MS = 60_000;

const client = clientEdition();

/** Only a document without its lists counts as unreadable: any other field falls back on its own. */
const editionDocumentSchema = z
  .object({
    id: z.string().catch(client.id),
    authMethods: z.array(z.unknown()).transform(textsOf),
    oauthProviders: lenient(z.array(z.unknown()).transform(textsOf)),
    wechatNativeAppId: textOrNull,
    appleWebSignIn: z
      .object({ clientId: z.string() })
      .transform(() => true)
      .catch(false),
    openRegistration: z.boolean().catch(false),
    payments: z.boolean().catch(client.payments),
    features: z.record(z.string(), z.unknown()).transform(flagsOf),
  })
  .transform((document) => ({ ...document, displayName: client.displayName }));

export type ServerEditionInfo = z.infer<typeof editionDocumentSchema>;

let cache: { serverUrl: string; info: ServerEditionInfo; fetchedAt: number } | null = null;

export async function fetchServerEdition(signal?: AbortSignal): Promise<ServerEditionInfo | null> {
  const serverUrl = getServerUrl();
  if (serverUrl === '') return null;
  if (cache?.serverUrl === serverUrl && elapsedSince(cache.fetchedAt) < CACHE_MAX_AGE_MS) return cache.info;
  try {
    const response = await publicFetch(`${serverUrl}/public/edition`, { signal });
    if (!response.ok) return null;
    const info = editionDocumentSchema.parse(await response.json());
    cache = { serverUrl, info, fetchedAt: Date.now() };
    return info;
  } catch {
    // Without an answer the client's own edition decides.
    return null;
  }
}

export function _clearServerEditionCache(): void {
  cache = null;
}

export async function isFeatureAvailable(
  name: keyof EditionFeatures,
  signal?: AbortSignal,
): Promise<boolean> {
  const server = await fetchServerEdition(signal);
  return client.features[name] && (server === null || server.features[name] === true);
}

export async function resolveLoginAuthMethods(signal?: AbortSignal): Promise<string[]> {
  const server = await fetchServerEdition(signal);
  const offered: readonly string[] = client.authMethods;
  if (server) return server.authMethods.filter((method) => offered.includes(method));
  return offered.filter((method) => method !== 'wechat' || getOfficialCloudRegion() !== 'global');
}

export function wechatAuthAllowed(): boolean {
  if (!client.authMethods.includes('wechat') || getOfficialCloudRegion() === 'global') return false;
  return cache?.serverUrl !== getServerUrl() || cache.info.authMethods.includes('wechat');
}

function textsOf(values: unknown[]): string[] {
  return values.filter((value) => typeof value === 'string');
}

function flagsOf(values: Record<string, unknown>): Record<string, boolean> {
  return Object.fromEntries(
    Object.entries(values).filter((entry): entry is [string, boolean] => typeof entry[1] === 'boolean'),
  );
}
