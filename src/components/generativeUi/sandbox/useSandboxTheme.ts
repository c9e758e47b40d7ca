import { useMemo } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { type SandboxTheme, sandboxThemeOf } from './sandboxTheme';

/** A new record only when the theme changes, since frames watch it. */
export function useSandboxTheme(): SandboxTheme {
  const { theme } = useUnistyles();
  return useMemo(() => sandboxThemeOf(theme), [theme]);
}
