/*
 * Saves profiles whose keys the user typed and checks what crosses the socket on the way. Calls to
 * the spied `machineRPC` go on to a machine started once for the whole run, so real sealing and
 * storing take place. The later tests put fixed answers in its place to play a vault that fails at
 * one step. What the machine stored outlives a test; the recorded calls don't.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { encodeBase64 } from '@/encryption/base64';
import { UnansweredChange } from '@/utils/rpcError';
import { startTestMachine, type TestMachine } from '../../../local-platform/machine/testMachine';
import { apiSocket } from '../apiSocket';
import { LlmProfileInputSchema } from '../models/llmProfile';
import { machineListProfiles } from './modelLists';
import { machineSaveProfile, machineSaveProfilesBatch } from './profiles';

const road = vi.spyOn(apiSocket, 'machineRPC');
let local: TestMachine;

beforeAll(async () => {
  local = await startTestMachine();
});

afterAll(() => local.end());

beforeEach(() => {
  road.mockReset();
  road.mockImplementation((_machineId, method, params) =>
    local.machine.call({ scope: local.machine.id, method, params }),
  );
});

const profile = (id: string, chatKey: string, compressKey: string) => {
  const endpoint = { base_url: 'https://lab', model: 'x', temperature: 1, max_tokens: 1 };
  return LlmProfileInputSchema.parse({
    id,
    chat: { ...endpoint, api_key: chatKey },
    compress: { ...endpoint, api_key: compressKey },
  });
};

/**
 * Calls to the vault all go out as `plugin-rpc` and carry their own method in the params, so that
 * inner name is preferred; a save has none there and shows its outer name.
 */
const callsSent = () => road.mock.calls.map(([, method, params]) => params.method ?? method);

/** The ends of the keys, as the machine knows them. */
async function listedKeys() {
  const { profiles } = await machineListProfiles('m');
  return Object.fromEntries(
    profiles.map(({ id, chat, compress }) => [id, [chat.api_key_masked, compress.api_key_masked]]),
  );
}

test('the machine opens each typed key once, as it was typed, and none travels in the open', async () => {
  const exchange = ['platform.secureInput.begin', 'platform.secureInput.submit'];
  // Four endpoints hold two different keys: 'sk-first ' three times and 'sk-other' once. That
  // makes two exchanges of two calls and one save, five calls in all, which is why the next check
  // slices from 5.
  await machineSaveProfilesBatch('m', [
    profile('a', 'sk-first ', 'sk-first '),
    profile('b', 'sk-first ', 'sk-other'),
  ]);
  expect(callsSent()).toEqual([...exchange, ...exchange, 'save-profiles-batch']);
  await machineSaveProfile('m', profile('b', 'sk-newer', ''));
  expect(callsSent().slice(5)).toEqual([...exchange, 'save-profile']);
  expect(JSON.stringify(road.mock.calls)).not.toContain('sk-');
  // The space at the end of 'rst ' proves that the key was not trimmed. The blank compress key in
  // the second save of `b` left 'ther' from the first one in place.
  expect(await listedKeys()).toMatchObject({ a: ['••••rst ', '••••rst '], b: ['••••ewer', '••••ther'] });
});

test('a blank key and a reference are sent as they are', async () => {
  road.mockResolvedValue({ success: true });
  await machineSaveProfile('m', profile('c', 'secret://vault/old', ' '));
  expect(callsSent()).toEqual(['save-profile']);
  expect(road.mock.calls[0]?.[2]).toMatchObject({
    profile: { chat: { api_key: 'secret://vault/old' }, compress: { api_key: ' ' } },
  });
});

/**
 * A public key for a libsodium box has 32 bytes; any other length makes the sealing throw.
 */
const publicKey = encodeBase64(new Uint8Array(32).fill(9));

// The first two answers already fail the check of the challenge. The last two pass it, as their
// key is a non-empty string, and fail only in `sealText`; the caller sees the same message.
test.each<[string, unknown]>([
  ['refuses', { success: false, data: { challengeId: 'c', publicKey } }],
  ['names no key', { success: true, data: { challengeId: 'c' } }],
  ['names a key of another length', { success: true, data: { challengeId: 'c', publicKey: 'AQID' } }],
  ['names a key that is no Base64', { success: true, data: { challengeId: 'c', publicKey: '?' } }],
])('nothing is sealed or saved when the vault %s', async (_name, begun) => {
  road.mockResolvedValueOnce(begun);
  await expect(machineSaveProfile('m', profile('a', 'key', ''))).rejects.toThrow(
    'Secure local profile storage unavailable; retry.',
  );
  expect(road).toHaveBeenCalledOnce();
});

// A reference in a refused answer must not be used, and a lost answer counts as a refusal, since
// no profile has been written yet.
test.each([
  ['does not keep the key', async () => ({ success: false, data: { reference: 'secret://1' } })],
  ['may have kept the key', () => Promise.reject(new UnansweredChange('timeout'))],
])('nothing is saved when the vault %s', async (_name, answer) => {
  road.mockResolvedValueOnce({ success: true, data: { challengeId: 'c', publicKey } });
  road.mockImplementationOnce(answer);
  await expect(machineSaveProfile('m', profile('a', 'key', ''))).rejects.toThrow(
    'Local profile credential import failed; retry.',
  );
  // Begin and submit went out; a save would be the third call.
  expect(road).toHaveBeenCalledTimes(2);
});
