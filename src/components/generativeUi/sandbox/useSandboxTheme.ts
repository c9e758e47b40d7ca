import { useMemo } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { type SandboxTheme, sandboxThemeOf } from './sandboxTheme';

/** Returns a new record only when the theme changes, because frames depend on its identity. */
export function useSandboxTheme(): SandboxTheme {
  // The theme itself is another object in each render, but not what it contains.
  const { dark, colors } = useUnistyles().theme;
  return useMemo(() => sandboxThemeOf({ dark, colors }), [dark, colors]);
}
