/** The user's own theme: the committed one, and the draft that the theme editor shows before it is kept. */
import { create } from 'zustand';
import {
  forceNativeColorScheme,
  onSystemColorSchemeChange,
  systemColorScheme,
} from '@/platform/systemAppearance';
import { applyLocalSettings, type LocalSettings } from '@/sync/settings/localSettings';
import { loadLocalSettings, saveLocalSettings, watchLocalSettings } from '@/sync/settings/persistence';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { putInForce } from './activeTheme';
import { activeBase, loadStoredThemeSpec, resolveThemePair, storedThemePreference } from './storedTheme';
import { chooseRuntimeTheme, replaceRuntimeThemes } from './styleRuntime';
import type { ThemeSpec } from './themeSpec';
import type { Appearance } from './themeTypes';

export type AppearanceMode = 'system' | Appearance;

type ThemeSettingsWriter = (change: Partial<LocalSettings>) => void;

type ThemeStore = {
  spec: ThemeSpec | null;
  draft: ThemeSpec | null;
  setSpec(spec: ThemeSpec | null): void;
  /** Shows a theme without keeping it; null shows the committed one again. */
  setDraft(draft: ThemeSpec | null): void;
  commitDraft(): void;
  discardDraft(): void;
};

let writeSettings: ThemeSettingsWriter = (change) =>
  saveLocalSettings(applyLocalSettings(loadLocalSettings(), change));

/**
 * The session store holds the local settings in memory and saves them whole. Changes must go through it, or
 * its next save would bring the old theme back.
 */
export function installThemeSettingsWriter(writer: ThemeSettingsWriter): void {
  writeSettings = writer;
}

export const useThemeStore = create<ThemeStore>()((set, get) => ({
  spec: null,
  draft: null,
  setSpec: (spec) => {
    set({ spec, draft: null });
    writeSettings({ customThemeSpec: spec && JSON.stringify(spec) });
    reapplyActiveTheme();
  },
  setDraft: (draft) => {
    set({ draft });
    reapplyActiveTheme();
  },
  commitDraft: () => {
    const { draft, setSpec } = get();
    if (draft) setSpec(draft);
  },
  discardDraft: () => get().setDraft(null),
}));

/** Takes over the spec that the app has already started with. */
export function hydrateThemeStore(spec: ThemeSpec | null): void {
  useThemeStore.setState({ spec, draft: null });
}

export function reapplyActiveTheme(): void {
  const { spec, draft } = useThemeStore.getState();
  const themes = resolveThemePair(draft ?? spec);
  // Set the fonts first: replacing the themes creates the style sheets again, which read the current fonts.
  putInForce(themes[activeBase()]);
  replaceRuntimeThemes(themes);
}

export function currentAppearanceMode(): AppearanceMode {
  const preference = storedThemePreference();
  return preference === 'adaptive' ? 'system' : preference;
}

export function effectiveAppearance(mode: AppearanceMode = currentAppearanceMode()): Appearance {
  return mode === 'system' ? (systemColorScheme() ?? 'light') : mode;
}

export function syncNativeColorScheme(mode: AppearanceMode = currentAppearanceMode()): void {
  forceNativeColorScheme(mode === 'system' ? null : mode);
}

export function setAppearanceMode(mode: AppearanceMode): void {
  writeSettings({ themePreference: mode === 'system' ? 'adaptive' : mode });
  showAppearance(mode);
}

let shownMode = currentAppearanceMode();

/** Call it once the mode is stored: some of these steps read it there. */
function showAppearance(mode: AppearanceMode): void {
  shownMode = mode;
  syncNativeColorScheme(mode);
  chooseRuntimeTheme(mode === 'system' ? 'adaptive' : mode);
  reapplyActiveTheme();
}

// A theme that is chosen in one window shows in all. What is being drafted here stays on screen.
watchLocalSettings(() => {
  const mode = currentAppearanceMode();
  const spec = loadStoredThemeSpec();
  if (mode === shownMode && plainDataEqual(spec, useThemeStore.getState().spec)) return;
  useThemeStore.setState({ spec });
  showAppearance(mode);
});

/**
 * The style runtime follows the system by itself; the root background, the fonts and the theme that code outside
 * components reads do so through this. To be called once, for as long as the app runs.
 */
export function followSystemAppearance(): () => void {
  return onSystemColorSchemeChange(() => {
    if (currentAppearanceMode() === 'system') reapplyActiveTheme();
  });
}
