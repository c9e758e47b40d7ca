/** Reads the user's theme from the device's settings, and derives the themes from it. */
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { systemColorScheme } from '@/platform/systemAppearance';
import type { LocalSettings } from '@/sync/settings/localSettings';
import type { PersistedKey } from '@/sync/settings/persistedValues';
import { loadLocalSettings } from '@/sync/settings/persistence';
import { isMacOS, isTauri } from '@/utils/tauri';
import { resolveTheme } from './resolveTheme';
import type { ThemePair } from './styleRuntime';
import { parseThemeSpec, type ThemeSpec } from './themeSpec';
import type { Appearance, Theme } from './themeTypes';

const LOCAL_SETTINGS_KEY: PersistedKey = 'local-settings';

let lastRead: { text: string | undefined; settings: LocalSettings } | null = null;

export function loadStoredThemeSpec(): ThemeSpec | null {
  const json = readLocalSettings().customThemeSpec;
  if (!json) return null;
  try {
    return parseThemeSpec(JSON.parse(json));
  } catch {
    return null;
  }
}

export function resolveThemePair(spec: ThemeSpec | null): ThemePair {
  return { light: resolveTheme(spec, 'light'), dark: resolveTheme(spec, 'dark') };
}

export function storedThemePreference(): LocalSettings['themePreference'] {
  return readLocalSettings().themePreference;
}

/** The appearance the stored preference asks for now. */
export function activeBase(): Appearance {
  const preference = storedThemePreference();
  return preference === 'adaptive' ? (systemColorScheme() ?? 'light') : preference;
}

export function rootBackgroundFor(theme: Theme): string {
  // The host's window on macOS draws its own translucent backdrop behind the page.
  return isTauri() && isMacOS() ? 'transparent' : theme.colors.groupped.background;
}

/**
 * Every step of a colour slider asks for the preference, and the same record can hold a picture of several
 * megabytes: it is parsed once for each text found.
 */
function readLocalSettings(): LocalSettings {
  const text = defaultKeyValueStore.getString(LOCAL_SETTINGS_KEY);
  if (!lastRead || lastRead.text !== text) lastRead = { text, settings: loadLocalSettings() };
  return lastRead.settings;
}
