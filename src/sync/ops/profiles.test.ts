/*
 * Covers three things around saved profiles: changing one on top of the machine's current record,
 * forgetting the locally chosen model when the default changes, and deriving ids for discovered
 * models. The socket is a spy, so the answers are scripted and no machine runs.
 */
import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { loadLastSelectedModelId, saveLastSelectedModelId } from '../models/lastSelectedModel';
import { discoveredProfileId, machineChangeProfile, machineSetDefaultProfile } from './profiles';

const machine = vi.spyOn(apiSocket, 'machineRPC');

test('a change of a profile is laid over what the machine has by now, and no number is missing', async () => {
  const chat = { base_url: 'https://new.test', model: 'x', temperature: 0 };
  // One answer serves both the listing and the save that follows it.
  machine.mockResolvedValue({ success: true, profiles: [{ id: 'p', name: 'New', chat }] });
  await machineChangeProfile('m', { id: 'p', name: 'Old' }, (current) => ({ ...current, thinking: true }));
  // The name comes from the machine, not from the caller's 'Old', which only words the error for a
  // missing profile. A temperature of 0 must survive the filling in of defaults.
  const profile = expect.objectContaining({
    name: 'New',
    thinking: true,
    chat: { ...chat, api_key: '', max_tokens: 32_000 },
    compress: { base_url: '', model: '', api_key: '', temperature: 0.3, max_tokens: 4096 },
  });
  expect(machine.mock.lastCall?.slice(1, 3)).toEqual(['save-profile', { profile }]);

  const ofGone = machineChangeProfile('m', { id: 'gone', name: 'Old' }, (current) => current);
  await expect(ofGone).rejects.toThrow('The model "Old" was not found.');
});

test('a new default takes the place of the model that was chosen before, once the machine has it', async () => {
  saveLastSelectedModelId('m', 'chosen');
  machine.mockResolvedValueOnce({ success: false });
  await machineSetDefaultProfile('m', 'p');
  expect(loadLastSelectedModelId('m')).toBe('chosen');
  machine.mockResolvedValueOnce({ success: true });
  await machineSetDefaultProfile('m', 'p');
  expect(loadLastSelectedModelId('m')).toBeNull();
});

test('the same endpoint and model give the same id, however they are written', () => {
  const id = discoveredProfileId('openai', 'https://API.lab/v1', 'Big Model');
  expect(id).toMatch(/^discovered-[0-9a-f]{8}-big-model$/);
  expect(discoveredProfileId('openai', ' https://api.LAB/v1// ', 'big-model')).toBe(id);
  expect(discoveredProfileId('anthropic', 'https://api.lab/v1', 'Big Model')).not.toBe(id);
});

// Slash and space become hyphens, while dot and underscore stay. The two Chinese characters
// collapse into one hyphen, which is stripped, so the empty slug falls back to 'model'. The hash
// keeps its leading zero, as it is padded to eight digits.
test.each([
  // 32-bit FNV-1a of the single byte 0: the offset basis times the prime.
  ['', '', 'Org/Model v1.5_x', 'discovered-050c5d1f-org-model-v1.5_x'],
  ['', '', '模型', 'discovered-050c5d1f-model'],
])('%j at %j names %j %s', (format, baseUrl, model, id) => {
  expect(discoveredProfileId(format, baseUrl, model)).toBe(id);
});
