import { expect, test } from 'vitest';
import { declaredLlmProviderPresets, setDeclaredLlmProviderPresets } from './providerPresets';

test('the usable entries of a declaration stay in force until there are others', () => {
  const lab = { id: 'lab', baseUrl: 'https://lab', models: [{ id: 'x', name: 'X' }, { id: 'y' }] };
  expect(declaredLlmProviderPresets()).toBeNull();
  setDeclaredLlmProviderPresets([
    lab,
    { ...lab, id: '' },
    { ...lab, baseUrl: undefined },
    { ...lab, models: [] },
    { ...lab, id: 'own', compressModelId: 'y', apiFormat: 'gemini', catalogDialect: 'other' },
  ]);
  const declared = declaredLlmProviderPresets();
  expect(declared).toMatchObject([
    { id: 'lab', apiKeyLabel: 'API Key', apiFormat: 'anthropic', defaultModelId: 'x', compressModelId: 'x' },
    { id: 'own', apiFormat: 'gemini', defaultModelId: 'x', compressModelId: 'y', catalogDialect: undefined },
  ]);
  for (const useless of [undefined, 'lab', [], [{ id: 'lab' }]]) setDeclaredLlmProviderPresets(useless);
  expect(declaredLlmProviderPresets()).toBe(declared);
});
