import { expect, test } from 'vitest';
import { nativeTextChunks } from './textChunks';

test('a long text is cut into pieces at its lines', () => {
  const text = `${'a line of code\n'.repeat(1000)}${'x'.repeat(9000)}`;
  const chunks = nativeTextChunks(text);
  expect(chunks.join('')).toBe(text);
  expect(Math.max(...chunks.map((chunk) => chunk.length))).toBeLessThanOrEqual(4000);
  expect(chunks[0]?.endsWith('\n')).toBe(true);
});
