/**
 * Sets the theme up while the bundle loads. It must be imported before any module that makes a style sheet,
 * and it loads neither texts nor stores, so that the first screen waits for nothing else.
 */
import { forceNativeColorScheme } from '@/platform/systemAppearance';
import { putInForce } from './activeTheme';
import { activeBase, loadStoredThemeSpec, resolveThemePair, storedThemePreference } from './storedTheme';
import { configureStyleRuntime } from './styleRuntime';

/** The user's own theme as the app found it at its start; the theme store begins with it. */
export const bootstrapThemeSpec = loadStoredThemeSpec();

const themes = resolveThemePair(bootstrapThemeSpec);
const preference = storedThemePreference();
configureStyleRuntime(themes, preference);
if (preference !== 'adaptive') forceNativeColorScheme(preference);
putInForce(themes[activeBase()]);
