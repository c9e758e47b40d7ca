import { UnistylesRuntime } from 'react-native-unistyles';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { type ColorScheme, forceNativeColorScheme, setSystemBackground } from '@/platform/systemAppearance';
import { applyLocalSettings } from '@/sync/settings/localSettings';
import { loadLocalSettings, saveLocalSettings } from '@/sync/settings/persistence';
import * as desktopHost from '@/utils/tauri';
import { getActiveTheme } from './activeTheme';
import { darkTheme } from './darkTheme';
import { lightTheme } from './lightTheme';
import { configureStyleRuntime } from './styleRuntime';
import type { ThemeSpec } from './themeSpec';
import {
  currentAppearanceMode,
  followSystemAppearance,
  hydrateThemeStore,
  installThemeSettingsWriter,
  setAppearanceMode,
  useThemeStore,
} from './themeStore';
import { Typography } from './typography';

const system = vi.hoisted(() => ({
  scheme: 'light' as ColorScheme | null,
  listeners: new Set<() => void>(),
}));
vi.mock('@/platform/systemAppearance', () => ({
  systemColorScheme: () => system.scheme,
  onSystemColorSchemeChange: (listener: () => void) => {
    system.listeners.add(listener);
    return () => system.listeners.delete(listener);
  },
  forceNativeColorScheme: vi.fn(),
  setSystemBackground: vi.fn(),
}));

const plain = (accent: string): ThemeSpec => ({
  id: 'mine',
  name: 'Mine',
  light: { accent },
  dark: { accent },
});
const store = () => useThemeStore.getState();
const shown = () => getActiveTheme().colors.accent.base;
const stored = () => JSON.parse(loadLocalSettings().customThemeSpec ?? 'null');

configureStyleRuntime({ light: lightTheme, dark: darkTheme }, 'adaptive');

beforeEach(() => {
  system.scheme = 'light';
  defaultKeyValueStore.clearAll();
  hydrateThemeStore(null);
  setAppearanceMode('system');
});
afterEach(() => vi.restoreAllMocks());

test('a draft is shown, not stored, and gives way to the committed theme', () => {
  store().setSpec(plain('#111111'));
  store().setDraft(plain('#222222'));
  expect([shown(), stored()]).toEqual(['#222222', plain('#111111')]);
  store().discardDraft();
  expect([shown(), store().draft]).toEqual(['#111111', null]);
});

test('a committed draft is stored; without a draft nothing happens', () => {
  store().setDraft(plain('#333333'));
  store().commitDraft();
  expect([shown(), stored(), store().draft]).toEqual(['#333333', plain('#333333'), null]);
  const before = getActiveTheme();
  store().commitDraft();
  expect(getActiveTheme()).toBe(before);
  store().setSpec(null);
  expect([getActiveTheme(), stored()]).toEqual([lightTheme, null]);
});

test('when the style sheets are created again, they already read the new fonts', () => {
  const fonts: unknown[] = [];
  const updateTheme = vi.spyOn(UnistylesRuntime, 'updateTheme');
  updateTheme.mockImplementation(() => fonts.push(Typography.default().fontFamily));
  store().setSpec({ ...plain('#111111'), fontUi: 'system' });
  expect(fonts).toEqual([undefined, undefined]);
});

test('a chosen appearance is stored, forced on the platform and shown whatever the system says', () => {
  setAppearanceMode('dark');
  expect(loadLocalSettings().themePreference).toBe('dark');
  expect(forceNativeColorScheme).toHaveBeenLastCalledWith('dark');
  expect([getActiveTheme(), UnistylesRuntime.themeName]).toEqual([darkTheme, 'dark']);
  expect(setSystemBackground).toHaveBeenLastCalledWith(darkTheme.colors.groupped.background);

  setAppearanceMode('system');
  expect([currentAppearanceMode(), loadLocalSettings().themePreference]).toEqual(['system', 'adaptive']);
  expect(forceNativeColorScheme).toHaveBeenLastCalledWith(null);
  expect([getActiveTheme(), UnistylesRuntime.hasAdaptiveThemes]).toEqual([lightTheme, true]);
});

test('at sunset everything follows the system, unless an appearance was chosen', () => {
  const stop = followSystemAppearance();
  const sunset = () => {
    system.scheme = 'dark';
    for (const listener of system.listeners) listener();
  };
  setAppearanceMode('light');
  sunset();
  expect(getActiveTheme()).toBe(lightTheme);
  system.scheme = 'light';
  setAppearanceMode('system');
  sunset();
  expect(getActiveTheme()).toBe(darkTheme);
  expect(setSystemBackground).toHaveBeenLastCalledWith(darkTheme.colors.groupped.background);
  stop();
  expect(system.listeners.size).toBe(0);
});

test("the host's window on macOS shows through, whatever the theme", () => {
  vi.spyOn(desktopHost, 'isTauri').mockReturnValue(true);
  vi.spyOn(desktopHost, 'isMacOS').mockReturnValue(true);
  store().setDraft(plain('#444444'));
  expect(setSystemBackground).toHaveBeenLastCalledWith('transparent');
});

test('once the session store has loaded, changes go through it', () => {
  const write = vi.fn();
  installThemeSettingsWriter(write);
  // The other tests play before the session store has loaded.
  onTestFinished(() =>
    installThemeSettingsWriter((change) =>
      saveLocalSettings(applyLocalSettings(loadLocalSettings(), change)),
    ),
  );
  store().setSpec(plain('#555555'));
  setAppearanceMode('dark');
  expect(write.mock.calls).toEqual([
    [{ customThemeSpec: JSON.stringify(plain('#555555')) }],
    [{ themePreference: 'dark' }],
  ]);
});
