import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildVariant } from '@/config/buildVariant';
import { setCurrentLanguage, textsReady } from '@/text';
import { apiSocket } from '../apiSocket';
import { saveLastSelectedModelId } from '../models/lastSelectedModel';
import { getLlmProviderPreset } from '../models/providerPresets';
import { invalidateModels, machineListModels, machineListProfiles } from './modelLists';

vi.mock('@/text/languageTables', () => ({ languageTables: { de: async () => ({}) } }));

const machine = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  machine.mockReset();
  invalidateModels('m');
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
  buildVariant.defaultModelId = null;
  buildVariant.lockedModelIds = null;
});

test('pickers that open at once share a call, but not with those in another language or later ones', async () => {
  machine.mockResolvedValue({ profiles: [{ id: 'a' }] });
  const [first, second] = [machineListProfiles('m'), machineListProfiles('m')];
  setCurrentLanguage('de');
  await textsReady();
  await Promise.all([first, second, machineListProfiles('m')]);
  setCurrentLanguage('en');
  await textsReady();
  await machineListProfiles('m');
  await machineListModels('m');
  expect(machine.mock.calls.map(([, , params]) => params.uiLocale)).toEqual(['en', 'de', 'en', 'en']);
});

test('the list fails when a machine does not answer in time, and the next read asks it again', async () => {
  machine.mockReturnValue(new Promise(() => {}));
  const lists = [machineListProfiles('m'), machineListModels('m')];
  const failures = Promise.allSettled(lists);
  await vi.advanceTimersByTimeAsync(8_000);
  expect(await failures).toMatchObject(
    lists.map(() => ({ reason: { message: 'Profile loading timed out' } })),
  );
  machine.mockResolvedValue({ profiles: [] });
  expect(await machineListModels('m')).toMatchObject({ models: [], defaultModelId: '' });
  invalidateModels('m');
  machine.mockResolvedValue({ rubbish: 1 });
  await expect(machineListModels('m')).rejects.toThrow('list-profiles failed');
  machine.mockResolvedValue({ success: false, error: 'the vault is locked' });
  await expect(machineListModels('m')).rejects.toThrow('the vault is locked');
});

test('models have their source and their reasoning efforts; retired ones are left out', async () => {
  machine.mockResolvedValue({
    profiles: [
      { id: 'proxy-auto', isProxy: true },
      { id: 'proxy-x', isProxy: true, thinking: true, colour: 'red' },
      { id: 'own', chat: { model: 'o' }, supportedReasoningEfforts: ['low'] },
      'no profile',
    ],
    byokProviders: [{ id: 'lab', baseUrl: 'https://lab', models: [{ id: 'x' }] }],
  });
  const { models } = await machineListModels('m');
  expect(models).toMatchObject([
    {
      id: 'proxy-x',
      sourceType: 'managed',
      supportedReasoningEfforts: ['default', 'high', 'max'],
      colour: 'red',
    },
    { id: 'own', sourceType: 'byok', supportedReasoningEfforts: ['low'], chat: { model: 'o' } },
  ]);
  expect(getLlmProviderPreset('lab')).toMatchObject({ id: 'lab', defaultModelId: 'x' });
});

test('a build with locked models lists no others, whatever asks', async () => {
  buildVariant.lockedModelIds = new Set(['only']);
  machine.mockResolvedValue({ profiles: ['only', 'other'].map((id) => ({ id, chat: { model: id } })) });
  const lists = [(await machineListProfiles('m')).profiles, (await machineListModels('m')).models];
  expect(lists.map((list) => list.map(({ id }) => id))).toEqual([['only'], ['only']]);
});

const vouched = { defaultProfileStatus: { id: 'a', valid: true } };

test.each<[string, object, { ofDevice?: string; ofBuild?: string }, string]>([
  ['the stored one', { defaultProfileId: 'b' }, {}, 'b'],
  ['the first, when the stored one is not listed', { defaultProfileId: 'gone' }, {}, 'a'],
  ['the first, when none is stored', { defaultProfileId: '' }, {}, 'a'],
  [
    'the first, when the machine gave up its own',
    { defaultProfileStatus: { id: 'gone', valid: false } },
    {},
    'a',
  ],
  ["the build's own before the stored one", { defaultProfileId: 'a' }, { ofBuild: 'c' }, 'c'],
  ["the one that the machine vouches for before the build's", vouched, { ofBuild: 'c' }, 'a'],
  ['that one also when it is not listed', { defaultProfileStatus: { id: 'gone', valid: true } }, {}, 'gone'],
  ['the one last chosen on this device before all others', vouched, { ofDevice: 'b', ofBuild: 'c' }, 'b'],
  ['never one that is gone', { defaultProfileId: 'b' }, { ofDevice: 'gone', ofBuild: 'gone too' }, 'a'],
])('the default model is %s', async (rule, stored, { ofDevice, ofBuild = null }, expected) => {
  const machineId = `machine of ${rule}`;
  if (ofDevice) saveLastSelectedModelId(machineId, ofDevice);
  buildVariant.defaultModelId = ofBuild;
  machine.mockResolvedValue({ profiles: [{ id: 'a' }, { id: 'b' }, { id: 'c' }], ...stored });
  expect((await machineListModels(machineId)).defaultModelId).toBe(expected);
});
