/** Which of the files that a conversation's tools have touched are its products, and which of them are listed. */
import { compareArtifactsNewestFirst } from '@/components/tools/outputFiles';
import type { SessionArtifact } from '@/sync/store/types';
import { t } from '@/text';

export const PRODUCT_PAGE_SIZE = 20;

/** The newest first. A tool call that changed a file more than once has made one product. */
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

/** Those whose path or kind holds every word of the query. */
export function filterProducts(products: readonly SessionArtifact[], query: string): SessionArtifact[] {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  return products.filter(({ canonicalPath, displayPath = '', kind = '' }) => {
    const text = [canonicalPath, displayPath, kind].join('\n').toLowerCase();
    return words.every((word) => text.includes(word));
  });
}

/** A page behind the last one, as after a narrower search, is the last one. */
export function productPage(products: readonly SessionArtifact[], page: number) {
  const last = Math.max(0, Math.ceil(products.length / PRODUCT_PAGE_SIZE) - 1);
  const shown = Math.min(page, last);
  const start = shown * PRODUCT_PAGE_SIZE;
  return { shown, last, rows: products.slice(start, start + PRODUCT_PAGE_SIZE) };
}

/** How much of a product this device holds. */
export type ProductCacheState = {
  state: 'unknown' | 'absent' | 'partial' | 'complete' | 'stale';
  /** Held here, of the file's total. */
  bytes: number;
  total: number;
  /** A complete copy was compared with the file. */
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
