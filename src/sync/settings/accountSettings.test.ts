import { expect, test } from 'vitest';
import {
  applySettings,
  isReadableSettings,
  settingsDefaults,
  settingsParse,
  withRecentMachinePath,
} from './accountSettings';

const longName = { id: 'p', name: 'n'.repeat(101) };
const badVariable = { id: 'p', name: 'n', environmentVariables: [{ name: 'path', value: '' }] };

test.each<[string, unknown, Record<string, unknown>]>([
  ['nothing', undefined, {}],
  ['a text', 'viewInline', {}],
  ['a list', [1], {}],
  ['one field', { viewInline: true }, { viewInline: true }],
  ['extra keys', { x: 1, viewInline: true }, { x: 1, viewInline: true }],
  ['a field of a wrong type', { viewInline: true, x: 1, voiceQuietHoursStart: '22' }, { x: 1 }],
  ['a profile with a name too long', { viewInline: true, profiles: [longName] }, {}],
  ['a profile with a bad variable', { viewInline: true, profiles: [badVariable] }, {}],
  ['the old code for Chinese', { preferredLanguage: 'zh' }, { preferredLanguage: 'zh-Hans' }],
  ['another Chinese', { preferredLanguage: 'zh-Hant' }, { preferredLanguage: 'zh-Hant' }],
  [
    'the old name of a setting',
    { compactSessionView: true },
    { compactSessionView: true, compactActiveSessions: true },
  ],
  [
    'the old and the new name of a setting',
    { compactSessionView: true, compactActiveSessions: false },
    { compactSessionView: true, compactActiveSessions: false },
  ],
  [
    'half a record of dismissed warnings',
    { dismissedCLIWarnings: { global: { codex: true } } },
    { dismissedCLIWarnings: { perMachine: {}, global: { codex: true } } },
  ],
])('%s is read over the defaults', (_, input, kept) => {
  expect(settingsParse(input)).toEqual({ ...settingsDefaults, ...kept });
});

test('a record whose settings would be lost by the parse is recognised', () => {
  expect(isReadableSettings({ viewInline: true, x: 1 })).toBe(true);
  expect(isReadableSettings({ viewInline: 'yes', x: 1 })).toBe(false);
  expect(isReadableSettings(null)).toBe(false);
});

test('a change keeps the other settings and fills the missing ones', () => {
  const current = { ...settingsDefaults, expandTodos: false, x: 1, voiceProvider: undefined };
  expect(applySettings(current, { viewInline: true })).toEqual({
    ...settingsDefaults,
    expandTodos: false,
    x: 1,
    viewInline: true,
  });
});

test('what is made from the defaults can be changed without changing them', () => {
  settingsParse(null).favoriteDirectories.push('~/new');
  applySettings({}, {}).dismissedCLIWarnings.global.codex = true;
  expect(settingsParse(null)).toEqual(settingsDefaults);
  expect(() => settingsDefaults.favoriteDirectories.push('~/new')).toThrow();
});

test('a path used again moves to the front, and the eleventh is forgotten', () => {
  const recent = Array.from({ length: 10 }, (_, index) => ({ machineId: 'm', path: `/${index}` }));
  const again = withRecentMachinePath(recent, { machineId: 'm', path: '/3' });
  expect(again.map(({ path }) => path).join('')).toBe('/3/0/1/2/4/5/6/7/8/9');
  const other = withRecentMachinePath(recent, { machineId: 'other', path: '/3' });
  expect(other.map(({ path }) => path).join('')).toBe('/3/0/1/2/3/4/5/6/7/8');
});
