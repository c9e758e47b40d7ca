import { expect, test } from 'vitest';
import { discoveredProfileId } from './profiles';

test('the same endpoint and model give the same id, however they are written', () => {
  const id = discoveredProfileId('openai', 'https://API.lab/v1', 'Big Model');
  expect(id).toMatch(/^discovered-[0-9a-f]{8}-big-model$/);
  expect(discoveredProfileId('openai', ' https://api.LAB/v1// ', 'big-model')).toBe(id);
  expect(discoveredProfileId('anthropic', 'https://api.lab/v1', 'Big Model')).not.toBe(id);
});

test.each([
  // 32-bit FNV-1a of the single byte 0: the offset basis times the prime.
  ['', '', 'Org/Model v1.5_x', 'discovered-050c5d1f-org-model-v1.5_x'],
  ['', '', '模型', 'discovered-050c5d1f-model'],
])('%j at %j names %j %s', (format, baseUrl, model, id) => {
  expect(discoveredProfileId(format, baseUrl, model)).toBe(id);
});
