import { beforeEach, expect, test, vi } from 'vitest';
import { decodeBase64 } from '@/encryption/base64';
import { apiSocket } from '../apiSocket';
import { LlmProfileInputSchema } from '../models/llmProfile';
import { installSealBox } from './profileCredentials';
import { machineSaveProfile, machineSaveProfilesBatch } from './profiles';

const machine = vi.spyOn(apiSocket, 'machineRPC');

const profile = (id: string, chatKey: string, compressKey: string) => {
  const endpoint = { base_url: 'https://lab', model: 'x', temperature: 1, max_tokens: 1 };
  return LlmProfileInputSchema.parse({
    id,
    chat: { ...endpoint, api_key: chatKey },
    compress: { ...endpoint, api_key: compressKey },
  });
};

/** A vault that numbers its references. */
function answerAsVault() {
  let stored = 0;
  machine.mockImplementation(async (_machineId, method, params) => {
    if (method !== 'plugin-rpc') return { success: true };
    return params.method === 'platform.secureInput.begin'
      ? { success: true, data: { challengeId: 'c', publicKey: 'AQID' } }
      : { success: true, data: { reference: `secret://${++stored}` } };
  });
}

beforeEach(() => {
  machine.mockReset();
  // The box of this test is the message behind the key it is sealed to.
  installSealBox(async (message, publicKey) => Uint8Array.from([...publicKey, ...message]));
});

test('each typed key goes to the vault once, as it was typed, and profiles carry references', async () => {
  answerAsVault();
  await machineSaveProfilesBatch('m', [profile('a', 'key ', 'key '), profile('b', 'secret://old', ' ')]);
  await machineSaveProfile('m', profile('c', 'other', ''));

  const sent = machine.mock.calls.map(([, method, params]) => params.method ?? method);
  const exchange = ['platform.secureInput.begin', 'platform.secureInput.submit'];
  expect(sent).toEqual([...exchange, 'save-profiles-batch', ...exchange, 'save-profile']);
  expect(machine.mock.calls[1]?.[2]).toMatchObject({
    pluginId: 'agent-secrets',
    params: { challengeId: 'c' },
  });
  const { sealed } = Object(machine.mock.calls[1]?.[2].params);
  expect(new TextDecoder().decode(decodeBase64(sealed).slice(3))).toBe('key ');
  expect(machine.mock.calls[2]?.[2]).toMatchObject({
    profiles: [
      { chat: { api_key: 'secret://1' }, compress: { api_key: 'secret://1' } },
      { chat: { api_key: 'secret://old' }, compress: { api_key: ' ' } },
    ],
  });
});

test('without a vault, or without a box to seal a key in, nothing is saved', async () => {
  const save = () => machineSaveProfile('m', profile('a', 'key', ''));
  const unavailable = 'Secure local profile storage unavailable; retry.';
  machine.mockResolvedValueOnce({ success: true, data: { challengeId: 'c' } });
  await expect(save()).rejects.toThrow(unavailable);
  machine
    .mockResolvedValueOnce({ success: true, data: { challengeId: 'c', publicKey: 'AQID' } })
    .mockResolvedValueOnce({ success: false, data: { reference: 'secret://1' } });
  await expect(save()).rejects.toThrow('Local profile credential import failed; retry.');
  expect(machine).toHaveBeenCalledTimes(3);
  installSealBox(null);
  await expect(save()).rejects.toThrow(unavailable);
  expect(machine).toHaveBeenCalledTimes(3);
});
