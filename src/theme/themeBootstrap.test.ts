import { beforeEach, expect, test, vi } from 'vitest';

const loadedTooEarly = vi.hoisted(() => [] as string[]);
vi.mock('@/text', () => ({ t: loadedTooEarly.push('the texts') }));
vi.mock('zustand', () => ({ create: loadedTooEarly.push('a store') }));

const custom = { id: 'mine', name: 'Mine', dark: { accent: '#ff0000' }, fontUi: 'system' };

// Each start loads the whole style runtime afresh.
vi.setConfig({ testTimeout: 30_000 });

beforeEach(() => {
  vi.resetModules();
  // Outside a browser the style runtime keeps its state here.
  vi.stubGlobal('__unistyles__', undefined);
});

/** A start of the app on a device that remembers these local settings. */
async function start(localSettings?: object) {
  const { defaultKeyValueStore } = await import('@/platform/keyValueStore');
  if (localSettings) defaultKeyValueStore.set('local-settings', JSON.stringify(localSettings));
  const { bootstrapThemeSpec } = await import('./themeBootstrap');
  const { UnistylesRuntime } = await import('react-native-unistyles');
  const { getActiveTheme } = await import('./activeTheme');
  const { Typography } = await import('./typography');
  return { bootstrapThemeSpec, runtime: UnistylesRuntime, theme: getActiveTheme(), Typography };
}

test('a new device follows the system with the built-in themes', async () => {
  const { bootstrapThemeSpec, runtime, theme } = await start();
  expect(bootstrapThemeSpec).toBeNull();
  expect(runtime.hasAdaptiveThemes).toBe(true);
  expect(theme.colors.groupped.background).toBe('#F5F5F5');
});

test("the user's appearance, colours and fonts stand before any component loads", async () => {
  const { bootstrapThemeSpec, runtime, theme, Typography } = await start({
    themePreference: 'dark',
    customThemeSpec: JSON.stringify(custom),
  });
  expect(bootstrapThemeSpec).toEqual(custom);
  expect([runtime.hasAdaptiveThemes, runtime.themeName]).toEqual([false, 'dark']);
  expect([theme.dark, theme.colors.accent.base]).toEqual([true, '#ff0000']);
  expect(runtime.getTheme()).toBe(theme);
  expect(Typography.default()).toEqual({ fontFamily: undefined });
});

test.each(['{', '{"id":"mine"}'])('the app starts with a stored theme that is none: %s', async (text) => {
  const { bootstrapThemeSpec, theme } = await start({ customThemeSpec: text });
  expect([bootstrapThemeSpec, theme.colors.accent.base]).toEqual([null, '#111111']);
});

test('the first screen waits for no texts and no store', async () => {
  await start();
  expect(loadedTooEarly).toEqual([]);
});
