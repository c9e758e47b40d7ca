import { expect, test } from 'vitest';
import { formatBinarySize } from './storageTexts';

test.each([
  [0, '0 KiB'],
  [1536, '2 KiB'],
  [1_048_576, '1.0 MiB'],
  [1_073_741_824, '1.0 GiB'],
])('%d bytes read "%s"', (bytes, text) => expect(formatBinarySize(bytes)).toBe(text));
