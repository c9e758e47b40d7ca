/** Selects the products of a conversation from the files that its tools have touched, and filters them for the list. */
import { compareArtifactsNewestFirst } from '@/components/fileCards/outputFiles';
import type { SessionArtifact } from '@/sync/store/types';
import { t } from '@/text';

export const PRODUCT_PAGE_SIZE = 20;

/** Sorted newest first. A tool call that has changed a file several times counts as one product. */
export function wobbaProducts(artifacts: readonly SessionArtifact[], sessionId: string): SessionArtifact[] {
  const products = new Map<string, SessionArtifact>();
  for (const artifact of artifacts) {
    const isProduct = artifact.operation === 'created' || artifact.operation === 'updated';
    if (artifact.sessionId !== sessionId || !artifact.canonicalPath || !isProduct) continue;
    const key = productKey(artifact);
    const known = products.get(key);
    if (!known || isNewer(artifact, known)) products.set(key, artifact);
  }
  return [...products.values()].sort(compareArtifactsNewestFirst);
}

export function productKey({ id, toolCallId, canonicalPath }: SessionArtifact): string {
  return JSON.stringify([toolCallId ?? id, canonicalPath]);
}

/** Returns the products whose path or kind contains every word of the query. */
export function filterProducts(products: readonly SessionArtifact[], query: string): SessionArtifact[] {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  return products.filter(({ canonicalPath, displayPath = '', kind = '' }) => {
    const text = [canonicalPath, displayPath, kind].join('\n').toLowerCase();
    return words.every((word) => text.includes(word));
  });
}

/** If the page no longer exists, for instance after a narrower search, this is the last one. */
export function productPage(products: readonly SessionArtifact[], page: number) {
  const last = Math.max(0, Math.ceil(products.length / PRODUCT_PAGE_SIZE) - 1);
  const shown = Math.min(page, last);
  const start = shown * PRODUCT_PAGE_SIZE;
  return { shown, last, rows: products.slice(start, start + PRODUCT_PAGE_SIZE) };
}

/** The state of a product's copy on this device. */
export type ProductCacheState = {
  state: 'unknown' | 'absent' | 'partial' | 'complete' | 'stale';
  /** The bytes of the copy, out of `total`. */
  bytes: number;
  total: number;
  /** Whether a complete copy was compared with the file. */
  verified: boolean;
};

export function productCacheLabel({ state, bytes, total, verified }: ProductCacheState): string {
  switch (state) {
    case 'unknown':
      return t('i18nWobba.cacheUnknown');
    case 'absent':
      return t('i18nWobba.notCached');
    case 'partial': {
      const percent = total > 0 ? Math.min(100, Math.floor((bytes / total) * 100)) : 0;
      return t('i18nWobba.partialCachePercent', { percent });
    }
    case 'complete':
      return verified ? t('i18nWobba.cacheComplete') : t('i18nWobba.cacheUnverified');
    case 'stale':
      return t('i18nWobba.cacheStale');
  }
}

function isNewer(a: SessionArtifact, b: SessionArtifact): boolean {
  const changedAt = ({ modifiedAtMs, updatedAtMs }: SessionArtifact) => modifiedAtMs ?? updatedAtMs;
  return (changedAt(a) - changedAt(b) || a.updatedAtMs - b.updatedAtMs) > 0;
}
