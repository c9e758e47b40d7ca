/** Which features the server allows to the account. */
import { getAuthOwnerGeneration } from '@/auth/tokenStorage';
import { isJsonObject } from '@/utils/json';
import { storage } from '../store/storage';

type AccountFeatures = Readonly<Record<string, boolean>>;

type Refresh = { owner: number; result: Promise<void> };

/** The refresh whose answer will be applied. A newer refresh replaces it, and losing the server clears it. */
let current: Refresh | null = null;

/** Null when the answer names no features. */
export function parseAccountFeatures(body: unknown): AccountFeatures | null {
  const features = isJsonObject(body) ? body.features : null;
  if (!isJsonObject(features)) return null;
  const flags = Object.entries(features).filter(
    (entry): entry is [string, boolean] => typeof entry[1] === 'boolean',
  );
  return Object.fromEntries(flags);
}

/** Never fails: without an answer every feature stays allowed. Pass null when there is no server. */
export function refreshAccountFeatures(fetcher: ((path: string) => Promise<Response>) | null): Promise<void> {
  if (!fetcher) {
    current = null;
    storage.getState().applyAccountFeatures(null);
    return Promise.resolve();
  }
  const owner = getAuthOwnerGeneration();
  if (current?.owner === owner) return current.result;

  const refresh: Refresh = { owner, result: Promise.resolve() };
  current = refresh;
  refresh.result = readFeatures(fetcher).then((features) => {
    if (current !== refresh) return;
    current = null;
    if (getAuthOwnerGeneration() === owner) storage.getState().applyAccountFeatures(features);
  });
  return refresh.result;
}

async function readFeatures(fetcher: (path: string) => Promise<Response>): Promise<AccountFeatures | null> {
  try {
    const response = await fetcher('/v1/features');
    return response.ok ? parseAccountFeatures(await response.json()) : null;
  } catch {
    return null;
  }
}
