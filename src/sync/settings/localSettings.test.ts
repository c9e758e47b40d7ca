import { expect, test } from 'vitest';
import { effectiveSidebarMode } from './desktopSidebarSettings';
import { applyLocalSettings, localSettingsDefaults, localSettingsParse } from './localSettings';

test.each<[string, unknown, Record<string, unknown>]>([
  ['nothing', null, {}],
  ['a list', ['dark'], {}],
  ['a retired key', { attentionHomeEnabled: true, themePreference: 'dark' }, { themePreference: 'dark' }],
  ['an extra key', { foo: 1, debugMode: true }, { foo: 1, debugMode: true }],
  ['an unknown theme', { foo: 1, debugMode: true, themePreference: 'sepia' }, {}],
  [
    'a sidebar of another form',
    { debugMode: true, desktopSidebar: 'rail' },
    { debugMode: true, desktopSidebar: { mode: 'auto', width: null } },
  ],
  [
    'a sidebar with extra keys',
    { desktopSidebar: { mode: 'rail', width: 300, open: true } },
    { desktopSidebar: { mode: 'rail', width: 300 } },
  ],
])('%s is read over the defaults', (_, input, kept) => {
  expect(localSettingsParse(input)).toEqual({ ...localSettingsDefaults, ...kept });
});

test('a change fills the settings that the stored record lacks', () => {
  const changed = applyLocalSettings({ themePreference: 'dark' }, { debugMode: true });
  expect(changed).toEqual({ ...localSettingsDefaults, themePreference: 'dark', debugMode: true });
});

test('the sidebar collapses only while its panel lists the personas', () => {
  const wish = { mode: 'rail', width: null } as const;
  const home = { wobbaShell: true, wobbaLive: true, settingsRoute: false };
  expect(effectiveSidebarMode(wish, home)).toBe('rail');
  expect(effectiveSidebarMode({ ...wish, mode: 'auto' }, home)).toBe('auto');
  expect(effectiveSidebarMode(wish, { ...home, settingsRoute: true })).toBe('auto');
  expect(effectiveSidebarMode(wish, { ...home, wobbaLive: false })).toBe('auto');
});
