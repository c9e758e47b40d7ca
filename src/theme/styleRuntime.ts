/** The only module that configures the style runtime. Screens take `StyleSheet` and `useUnistyles` from it directly. */
import { StyleSheet, UnistylesRuntime } from 'react-native-unistyles';
import { changeRulesInPlace } from './changeRulesInPlace';
import type { Appearance, Theme } from './themeTypes';

/** Lowest window width of each step, in layout units. */
const BREAKPOINTS = { xs: 0, sm: 300, md: 500, lg: 800, xl: 1200 } as const;

export type ThemePair = Record<Appearance, Theme>;

type AppBreakpoints = typeof BREAKPOINTS;

declare module 'react-native-unistyles' {
  export interface UnistylesThemes extends ThemePair {}
  export interface UnistylesBreakpoints extends AppBreakpoints {}
}

/** To be called once, before the first `StyleSheet.create`. */
export function configureStyleRuntime(themes: ThemePair, appearance: Appearance | 'adaptive'): void {
  const tag =
    typeof document === 'undefined' ? null : document.querySelector<HTMLStyleElement>('#unistyles-web');
  if (tag) changeRulesInPlace(tag);
  supplyScreenOrientation();
  StyleSheet.configure({
    themes: { light: themes.light, dark: themes.dark },
    breakpoints: BREAKPOINTS,
    settings:
      appearance === 'adaptive'
        ? { adaptiveThemes: true, CSSVars: true }
        : { initialTheme: appearance, CSSVars: true },
  });
}

export function replaceRuntimeThemes(themes: ThemePair): void {
  // The runtime restyles only for an object it has not seen.
  UnistylesRuntime.updateTheme('light', () => ({ ...themes.light }));
  UnistylesRuntime.updateTheme('dark', () => ({ ...themes.dark }));
}

export function chooseRuntimeTheme(appearance: Appearance | 'adaptive'): void {
  if (appearance === 'adaptive') {
    UnistylesRuntime.setAdaptiveThemes(true);
    forgetFixedTheme();
    return;
  }
  const followedSystem = UnistylesRuntime.hasAdaptiveThemes;
  UnistylesRuntime.setAdaptiveThemes(false);
  // In a browser the runtime returns to its initial theme, and only notifies components of a change from there.
  if (followedSystem && typeof document !== 'undefined') {
    UnistylesRuntime.setTheme(appearance === 'dark' ? 'light' : 'dark');
  }
  UnistylesRuntime.setTheme(appearance);
}

export function setRuntimeRootBackground(color: string): void {
  UnistylesRuntime.setRootViewBackgroundColor(color);
}

/**
 * In a browser the runtime marks the fixed theme with a class on the root element, and leaves one behind
 * when it begins to follow the system: that class would outweigh the system's next change.
 */
function forgetFixedTheme(): void {
  if (typeof document === 'undefined') return;
  document.documentElement.classList.remove('light', 'dark');
}

/** The style runtime reads `screen.orientation.type` without a guard, and WebKitGTK has no orientation. */
function supplyScreenOrientation(): void {
  if (typeof screen === 'undefined' || screen.orientation) return;
  const orientation = {
    get type(): OrientationType {
      return innerHeight > innerWidth ? 'portrait-primary' : 'landscape-primary';
    },
  };
  Object.defineProperty(screen, 'orientation', { value: orientation, configurable: true });
}
