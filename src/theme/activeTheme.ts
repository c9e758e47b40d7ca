/** The current theme for code outside components, and everything that must follow it outside the style runtime. */
import { setSystemBackground } from '@/platform/systemAppearance';
import { resolveTheme } from './resolveTheme';
import { activeBase, rootBackgroundFor } from './storedTheme';
import { setRuntimeRootBackground } from './styleRuntime';
import type { Theme } from './themeTypes';
import { setThemeFonts } from './typography';

let activeTheme: Theme | null = null;

export function getActiveTheme(): Theme {
  return activeTheme ?? builtinForPreference();
}

export function builtinForPreference(): Theme {
  return resolveTheme(null, activeBase());
}

export function setActiveTheme(theme: Theme | null): void {
  activeTheme = theme;
  syncWebColorScheme(getActiveTheme().dark);
}

/** Scroll bars and form controls of a document follow this. */
export function syncWebColorScheme(dark: boolean): void {
  if (typeof document !== 'undefined') document.documentElement.style.colorScheme = dark ? 'dark' : 'light';
}

export function putInForce(theme: Theme): void {
  setActiveTheme(theme);
  setThemeFonts(theme.fonts.ui, theme.fonts.mono);
  const background = rootBackgroundFor(theme);
  setRuntimeRootBackground(background);
  setSystemBackground(background);
}
