import { expect, test } from 'vitest';
import { RpcError } from '@/utils/rpcError';
import { failureWords } from './failureWords';

test.each([
  [new Error('The disk is full'), 'The disk is full'],
  [new RpcError('timeout', 'get-session: no reply'), 'Loading timed out'],
  [new Error('file too large: 41943040 bytes exceeds the 33554432 byte cap'), 'larger than 32 MB'],
  ['image too large: exceeds the 33554432 byte cap', 'larger than 32 MB'],
])('%s is worded for a person', (failure, words) => {
  expect(failureWords(failure)).toContain(words);
});
