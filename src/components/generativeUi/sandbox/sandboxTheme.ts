/** The colours that sandboxed pages receive from the app. */
import type { Theme } from '@/theme/themeTypes';

export type SandboxTheme = {
  dark: boolean;
  text: string;
  muted: string;
  bg: string;
  panel: string;
  accent: string;
  accentOn: string;
  divider: string;
};

export function sandboxThemeOf({ dark, colors }: Pick<Theme, 'dark' | 'colors'>): SandboxTheme {
  return {
    dark,
    text: colors.text,
    muted: colors.textSecondary,
    bg: colors.chat.panel,
    panel: colors.chat.panelLow,
    accent: colors.accent.base || '#4F7DF3',
    accentOn: colors.accent.on || '#ffffff',
    divider: colors.divider,
  };
}

/** The CSS properties for a page's root element. */
export function rootStyles(theme: SandboxTheme): Record<string, string> {
  return {
    '--c-text': theme.text,
    '--c-muted': theme.muted,
    '--c-bg': theme.bg,
    '--c-panel': theme.panel,
    '--c-accent': theme.accent,
    '--c-accent-on': theme.accentOn,
    '--c-border': theme.divider,
    'color-scheme': theme.dark ? 'dark' : 'light',
  };
}
