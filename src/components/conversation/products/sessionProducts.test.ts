import { expect, test } from 'vitest';
import type { SessionArtifact } from '@/sync/store/types';
import {
  filterProducts,
  type ProductCacheState,
  productCacheLabel,
  productPage,
  wobbaProducts,
} from './sessionProducts';

const file = (id: string, more: Partial<SessionArtifact> = {}): SessionArtifact => ({
  id,
  sessionId: 's',
  canonicalPath: `/beds/${id}.md`,
  operation: 'created',
  updatedAtMs: 0,
  ...more,
});
const idsOf = (products: readonly SessionArtifact[]) => products.map(({ id }) => id);

test('lists each file of a tool call once, newest first', () => {
  const beans = { toolCallId: 'call', canonicalPath: '/beans.md' };
  const artifacts = [
    file('old', { updatedAtMs: 1 }),
    file('first', { ...beans, modifiedAtMs: 5, updatedAtMs: 5 }),
    file('later', { ...beans, modifiedAtMs: 5, updatedAtMs: 6, operation: 'updated' }),
    file('same', { ...beans, modifiedAtMs: 5, updatedAtMs: 6 }),
    file('of another call', { ...beans, toolCallId: 'other', updatedAtMs: 9 }),
    file('read', { operation: 'read' }),
    file('nowhere', { canonicalPath: '' }),
    file('elsewhere', { sessionId: 'other' }),
  ];
  expect(idsOf(wobbaProducts(artifacts, 's'))).toEqual(['of another call', 'later', 'old']);
});

test('finds the products that contain every word, wherever it is', () => {
  const products = [file('Plan', { kind: 'file' }), file('plan B', { displayPath: 'spring/plan B.md' })];
  expect(idsOf(filterProducts(products, ' SPRING  plan '))).toEqual(['plan B']);
  expect(idsOf(filterProducts(products, 'file'))).toEqual(['Plan']);
  expect(filterProducts(products, ' ')).toEqual(products);
});

test.each([
  { count: 0, page: 0, rows: 0, shown: 0, last: 0 },
  { count: 20, page: 0, rows: 20, shown: 0, last: 0 },
  { count: 21, page: 1, rows: 1, shown: 1, last: 1 },
  { count: 5, page: 2, rows: 5, shown: 0, last: 0 },
])('page $page of $count products', ({ count, page, rows, shown, last }) => {
  const products = Array.from({ length: count }, (_, at) => file(String(at)));
  const found = productPage(products, page);
  expect({ ...found, rows: found.rows.length }).toEqual({ rows, shown, last });
});

test.each<[Partial<ProductCacheState>, string]>([
  [{ bytes: 1, total: 3 }, '33% on this device'],
  [{ bytes: 4, total: 3 }, '100% on this device'],
  [{ bytes: 4, total: 0 }, '0% on this device'],
  [{ state: 'complete' }, 'On this device, not verified'],
  [{ state: 'complete', verified: true }, 'On this device'],
])('the copy %o shows "%s"', (copy, label) => {
  expect(productCacheLabel({ state: 'partial', bytes: 0, total: 0, verified: false, ...copy })).toBe(label);
});
