import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { parseCatalogue, replaceCatalogue } from './catalogueJson';

const ask = vi.spyOn(apiSocket, 'machineRPC');
const calls = () => ask.mock.calls.map(([, method, params]) => [method, params]);

test('a catalogue must be a list, and the stored one is shown after saving', async () => {
  expect(() => parseCatalogue('{}')).toThrow('must be a JSON array');
  expect(() => parseCatalogue('[')).toThrow(SyntaxError);
  ask
    .mockResolvedValueOnce({ success: true })
    .mockResolvedValueOnce({ success: true, models: [{ id: 'a' }] });
  expect(await replaceCatalogue('m', parseCatalogue('[]'))).toBe('[\n  {\n    "id": "a"\n  }\n]');
  ask.mockResolvedValueOnce({ success: true }).mockResolvedValueOnce({ success: false });
  await expect(replaceCatalogue('m', null)).rejects.toThrow('Could not read back');
  expect(calls()[0]).toEqual(['set-model-config', { models: [] }]);
  expect(calls()[2]).toEqual(['reset-model-config', {}]);
});
