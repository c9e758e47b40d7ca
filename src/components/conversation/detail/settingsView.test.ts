/*
 * Checks which session the settings act on, and how the choices shown are combined from the
 * session, the persona and a default model.
 */
import { expect, test } from 'vitest';
import { conversationSettingsTarget, settingsView } from './settingsView';

test('settings apply to the newest conversation of a chain', () => {
  expect([
    conversationSettingsTarget('b', ['a', 'b', 'c'], { chain: ['b'], tail: 'd' }),
    conversationSettingsTarget('b', ['a', 'c'], { chain: ['b', 'd'], tail: 'd' }),
    conversationSettingsTarget('b', null, { chain: ['b'], tail: '' }),
    conversationSettingsTarget('b', []),
  ]).toEqual(['c', 'd', 'b', 'b']);
});

test('the persona decides what the session leaves open, and unknown choices are ignored', () => {
  const wobba = {
    id: 'w',
    name: '',
    isDefault: false,
    mainThreadId: '',
    profileId: 'p',
    reasoningEffort: 'low',
  };
  const session = { modelId: 'default', runtimeEffort: 'extreme', permissionMode: 'yolo' };
  // The model 'default' gives way to the profile 'p', and the unknown effort 'extreme' to the
  // persona's 'low'. The persona has no permission mode to replace 'yolo', so that ends as
  // 'default'.
  expect(settingsView({ session, wobba, defaultModelId: 'm' })).toEqual({
    modelId: 'p',
    effort: 'low',
    permission: 'default',
  });
  expect(settingsView({ defaultModelId: 'm' }).modelId).toBe('m');
});
