import { expect, test } from 'vitest';
import { type LlmProfile, LlmProfileSchema } from '@/sync/models/llmProfile';
import { profileInputFromDisplay } from '@/sync/models/profileInputFromDisplay';
import { getLlmProviderPreset } from '@/sync/models/providerPresets';
import { effectiveCompressModelId, tickModels } from './discoveredModels';
import {
  beginDiscovery,
  changeChatEndpoint,
  changeDraft,
  chooseApiFormat,
  chooseChatModel,
  chooseProvider,
  discoveryRequest,
  endDiscovery,
  groupCompressStatus,
  keptChoices,
  openProfileEditor,
  type ProfileEditorState,
  profilesOfTickedModels,
  profileToSave,
  showDiscovered,
  typeCustomBaseUrl,
  typeKey,
  typeModelsUrl,
  typeName,
} from './profileDraft';

const GATEWAY = 'https://gateway.test/v1';
const endpoint = { base_url: GATEWAY, temperature: 0.5, max_tokens: 999, context_window_tokens: 64_000 };

function listed(id: string, fields: object = {}): LlmProfile {
  return LlmProfileSchema.parse({
    id,
    name: id,
    apiFormat: 'openai',
    supportsVision: true,
    pickerGroup: 'Ours',
    chat: { ...endpoint, model: 'own-chat' },
    compress: { ...endpoint, model: 'own-compress' },
    ...fields,
  });
}

const models = ['a', 'b', 'c'].map((id) => ({ id, name: `Model ${id}`, groups: [] }));
const discovered = (state: ProfileEditorState) => showDiscovered(state, { models, groups: [] });
const newWithKey = () => typeKey(openProfileEditor('new'), ' key \n');

test('choosing or discovering models keeps the address of an edited profile', () => {
  const opened = typeKey(openProfileEditor(listed('p')), 'key');
  const chosen = chooseChatModel(discovered(opened), 'b').draft;
  expect(chosen).toMatchObject({ name: 'p', api_format: 'openai' });
  expect(chosen.chat).toMatchObject({ base_url: GATEWAY, model: 'b', api_key: 'key' });
  // No list contains this model, and the user has not chosen another one.
  expect(chosen.compress).toMatchObject({ base_url: GATEWAY, model: 'own-compress', max_tokens: 999 });
});

test('unknown fields of a newer machine are saved unchanged, even with another model', () => {
  const chat = { ...endpoint, model: 'own-chat', api_key_masked: '••••', top_p: 0.9 };
  const newer = { reasoningBudget: 5, apiFormat: 'responses' };
  const opened = openProfileEditor(listed('p', { ...newer, chat, isCompressModel: true }));
  for (const { draft } of [opened, chooseChatModel(opened, 'b')]) {
    expect(draft).toMatchObject({ reasoning_budget: 5, api_format: 'responses' });
    expect(draft).toMatchObject({ picker_group: 'Ours', is_compress_model: true });
    expect(draft.chat).toMatchObject({ top_p: 0.9, api_key: '' });
    expect(Object.keys({ ...draft, ...draft.chat })).not.toContain('api_key_masked');
  }
});

test('discovering models does not change an edited profile', () => {
  const opened = typeKey(openProfileEditor(listed('p')), 'key');
  expect(discovered(opened).draft).toBe(opened.draft);
  expect(opened).toMatchObject({ chatModelId: 'own-chat', compressModelId: 'own-compress' });
  // The models of another provider replace the previous ones.
  expect(discovered(chooseProvider(opened, 'openai')).draft.chat.model).toBe('a');
});

test('an answer is used only for the key, address and format of its request', () => {
  const edits: ((state: ProfileEditorState) => ProfileEditorState)[] = [
    (state) => typeKey(state, 'other'),
    (state) => chooseProvider(state, 'openai'),
    (state) => typeCustomBaseUrl(state, GATEWAY),
    (state) => chooseApiFormat(state, 'openai'),
    (state) => typeModelsUrl(state, GATEWAY),
    (state) => changeChatEndpoint(state, { ...state.draft.chat, base_url: GATEWAY }),
  ];
  const request = {};
  const asking = beginDiscovery(newWithKey(), request);
  for (const edit of edits) {
    const edited = edit(asking);
    expect(edited.discovery.isRunning).toBe(true);
    const answered = endDiscovery(edited, request, { models, groups: [] });
    expect(answered.draft).toBe(edited.draft);
    expect(answered.discovery).toMatchObject({ isRunning: false, models: [] });
    expect(edit(discovered(asking)).discovery).toMatchObject({ models: [], tickedIds: new Set() });
  }
  const named = typeName(changeDraft(asking, { supports_vision: true }), 'Mine');
  expect(endDiscovery(named, request, { models, groups: [] }).discovery.models).toEqual(models);
});

test('a new profile is named after the first discovered model until the user names it', () => {
  const found = discovered(newWithKey());
  expect(found).toMatchObject({ chatModelId: 'a', compressModelId: 'a' });
  expect(found.draft.name).toBe(`${getLlmProviderPreset('deepseek').name} · Model a`);
  expect(found.draft.chat).toMatchObject({ model: 'a', api_key: 'key' });
  expect(discovered(typeName(newWithKey(), 'Mine')).draft.name).toBe('Mine');
});

test('an empty or failed answer clears the previous results', () => {
  const found = discovered(newWithKey());
  expect(showDiscovered(found, { models: [], groups: [] }).discovery).toMatchObject({
    models: [],
    notice: 'noChatModels',
  });
  expect(showDiscovered(found, { error: 'No.' }).discovery).toMatchObject({ models: [], error: 'No.' });
  expect(discoveryRequest(chooseProvider(found, 'gemini'))).toBeNull();
});

test('each ticked model becomes a profile, and one of them summarises for all', () => {
  const found = discovered(newWithKey());
  const add = (tick: readonly string[], compressChoice: string | null = null) => {
    const none = tickModels(found.discovery, ['a', 'b', 'c'], false);
    return profilesOfTickedModels({
      ...found,
      discovery: { ...tickModels(none, tick, true), compressChoice },
    });
  };
  const marks = (profiles: ReturnType<typeof add>) =>
    profiles.map(({ chat, is_compress_model }) => [chat.model, is_compress_model]);

  const [single] = add(['b']);
  expect(single).toMatchObject({ name: 'Model b', chat: { api_key: 'key' }, compress: { model: 'a' } });
  expect(single).not.toHaveProperty('is_compress_model');
  expect(add(['b'])[0]?.id).toBe(single?.id);
  expect(marks(add(['a', 'c'], 'c'))).toEqual([
    ['a', false],
    ['c', true],
  ]);
  // Neither the chosen model nor the profile's own is ticked.
  expect(marks(add(['b', 'c'], 'a'))).toEqual([
    ['b', true],
    ['c', false],
  ]);
  expect(effectiveCompressModelId(found.discovery, 'b')).toBe('b');
});

test('a profile can be saved only if nothing is missing', () => {
  const opened = openProfileEditor('new');
  const byHand = { ...newWithKey(), isAdvancedOpen: true };
  const withChat = (fields: object) => changeChatEndpoint(byHand, { ...byHand.draft.chat, ...fields });
  expect(profileToSave(opened)).toEqual({ problem: 'apiKeyRequired' });
  expect(profileToSave(newWithKey())).toEqual({ problem: 'modelsRequired' });
  expect(profileToSave(withChat({ base_url: ' ' }))).toEqual({ problem: 'baseUrlRequired' });
  expect(profileToSave(withChat({ model: '' }))).toEqual({ problem: 'modelsRequired' });
  expect(profileToSave({ ...byHand, compactionText: '70' })).toEqual({ problem: 'compactionPercentInvalid' });
  expect(profileToSave({ ...byHand, compactionText: '35' })).toEqual({
    profile: { ...byHand.draft, compaction_threshold_fraction: 0.35 },
  });
  // The machine keeps the key of an existing profile.
  const kept = profileToSave(openProfileEditor(listed('p', { compactionThresholdFraction: 0.2 })));
  expect(kept).toMatchObject({ profile: { chat: { api_key: '' }, compaction_threshold_fraction: 0.2 } });
});

test('the catalogue format is remembered for the next time, but no address or key', () => {
  const last = typeModelsUrl({ ...newWithKey(), catalogDialect: 'new-api' }, GATEWAY);
  const next = openProfileEditor(listed('p'), keptChoices(last));
  expect(next).toMatchObject({ catalogDialect: 'new-api', modelsUrl: '', keyText: '' });
});

test('the marked model summarises for a group', () => {
  const own = listed('own');
  const marked = listed('marked', { isCompressModel: true });
  const strangers = [
    listed('managed', { isProxy: true, isCompressModel: true }),
    listed('sub-x:y', { isCompressModel: true }),
    listed('elsewhere', { pickerGroup: 'Other', isCompressModel: true }),
  ];
  const { draft } = openProfileEditor(own);
  expect(groupCompressStatus(draft, [...strangers, own, marked])).toEqual({
    model: { name: 'marked' },
    canSet: true,
  });
  expect(groupCompressStatus(draft, [...strangers, own])).toEqual({ model: 'none', canSet: false });
  const mine = changeDraft(openProfileEditor(own), { is_compress_model: true }).draft;
  expect(groupCompressStatus(mine, [own, marked])).toEqual({ model: 'this', canSet: false });
  expect(groupCompressStatus(openProfileEditor('new').draft, [own])).toBeNull();
});

test.each([
  ['another provider', (state: ProfileEditorState) => chooseProvider(state, 'openai'), false],
  [
    'another host',
    (state: ProfileEditorState) => typeCustomBaseUrl(state, 'https://elsewhere.test/v1'),
    false,
  ],
  ['another path', (state: ProfileEditorState) => typeCustomBaseUrl(state, 'https://GATEWAY.test/v2'), true],
])('with %s, a profile is saved without a typed key: %#', (_what, change, isSaved) => {
  const changed = change(openProfileEditor(listed('p')));
  expect(profileToSave(changed)).toEqual(
    isSaved ? { profile: expect.anything() } : { problem: 'apiKeyRequired' },
  );
  expect(profileToSave(typeKey(changed, 'key'))).toEqual({ profile: expect.anything() });
});

test('the typed key is not sent to another provider that summarises', () => {
  const compress = { ...endpoint, base_url: 'https://elsewhere.test/v1' };
  const { draft } = typeKey(openProfileEditor(listed('p', { compress })), 'key');
  expect([draft.chat.api_key, draft.compress.api_key]).toEqual(['key', '']);
});

test("unchanged fields keep the machine's latest values and never prevent saving", () => {
  const chat = { base_url: GATEWAY, model: 'own-chat' };
  const opened = openProfileEditor(listed('p', { compactionThresholdFraction: 0.9, chat }));
  expect(profileToSave(opened)).toEqual({ profile: opened.draft });
  expect(opened.draft.chat).toEqual({ ...chat, api_key: '' });

  const elsewhere = 'https://elsewhere.test/v1';
  const moved = {
    compactionThresholdFraction: 0.5,
    chat: { ...endpoint, base_url: elsewhere, model: 'new' },
  };
  const current = profileInputFromDisplay(listed('p', moved));
  expect(profileToSave(typeName(opened, 'Mine'), current)).toEqual({ profile: { ...current, name: 'Mine' } });
  expect(profileToSave({ ...opened, compactionText: '35' }, current)).toEqual({
    profile: { ...current, compaction_threshold_fraction: 0.35 },
  });
  // A typed key is sent only to the address that it was typed for.
  expect(profileToSave(typeKey(opened, 'key'), current)).toMatchObject({
    profile: { chat: { api_key: 'key', base_url: GATEWAY, model: 'new' } },
  });
  expect(profileToSave(typeCustomBaseUrl(opened, `${GATEWAY}/2`), current)).toEqual({
    problem: 'apiKeyRequired',
  });
});
