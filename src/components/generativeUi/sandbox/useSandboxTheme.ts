import { useMemo } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { type SandboxTheme, sandboxThemeOf } from './sandboxTheme';

/** Returns a new record only when the theme changes, because frames depend on its identity. */
export function useSandboxTheme(): SandboxTheme {
  const { theme } = useUnistyles();
  return useMemo(() => sandboxThemeOf(theme), [theme]);
}
