import { expect, test } from 'vitest';
import { delegateModelFor, liveVoiceParams, resolveVoiceModel, resolveVoiceTimbre } from './voiceCatalogue';

const OMNI = 'qwen3.5-omni-plus-realtime';

test.each([
  [null, null, {}],
  [OMNI, 'Ryan', { model: OMNI, voice: 'Ryan' }],
  [OMNI, 'longanqian_v3.1', { model: OMNI }],
  [null, 'beth_v3.1', { voice: 'beth_v3.1' }],
  ['gone', 'beth_v3.1', { voice: 'beth_v3.1' }],
  ['gone', 'Tina', {}],
])('model %s with voice %s', (voiceModel, voiceTimbre, sent) => {
  expect(liveVoiceParams({ voiceModel, voiceTimbre })).toEqual(sent);
});

test('a choice that the catalogue lacks shows as the default', () => {
  expect(resolveVoiceTimbre(resolveVoiceModel(OMNI), 'beth_v3.1').id).toBe('Tina');
  expect([' a ', ' ', null].map(delegateModelFor)).toEqual(['a', undefined, undefined]);
});
