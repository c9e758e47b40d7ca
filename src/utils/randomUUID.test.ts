import { expect, test } from 'vitest';
import { randomUUID } from './randomUUID';

test('ids are version-4 UUIDs in canonical form, each of its own', () => {
  const ids = Array.from({ length: 100 }, randomUUID);
  for (const id of ids) {
    // The 4 is the version; the two fixed top bits of byte 8 leave 8, 9, a or b.
    expect(id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  }
  expect(new Set(ids).size).toBe(100);
});
