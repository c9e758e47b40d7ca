import { setBackgroundColorAsync } from 'expo-system-ui';
import { Appearance } from 'react-native';
import type { ColorScheme } from './systemAppearance';

export type { ColorScheme };

export function systemColorScheme(): ColorScheme | null {
  const scheme = Appearance.getColorScheme();
  return scheme === 'dark' || scheme === 'light' ? scheme : null;
}

export function onSystemColorSchemeChange(listener: () => void): () => void {
  const subscription = Appearance.addChangeListener(listener);
  return () => subscription.remove();
}

/** Null follows the system again. */
export function forceNativeColorScheme(scheme: ColorScheme | null): void {
  try {
    Appearance.setColorScheme(scheme ?? 'unspecified');
  } catch {
    // Native menus and keyboards then keep the system's scheme; the app's own views don't depend on it.
  }
}

export function setSystemBackground(color: string): void {
  // Only seen behind the app while it turns or opens.
  setBackgroundColorAsync(color).catch(() => {});
}
