/** Settings that cycle through their values when pressed, with the texts of their rows. */
import type { LocalSettings } from '@/sync/settings/localSettings';
import { getLanguageNativeName, type LanguageCode, SUPPORTED_LANGUAGE_CODES, t } from '@/text';

type ThemePreference = LocalSettings['themePreference'];

const THEME_PREFERENCES = ['adaptive', 'light', 'dark'] as const satisfies readonly ThemePreference[];
const AVATAR_STYLES = ['pixelated', 'gradient', 'brutalist'] as const;

export type AvatarStyle = (typeof AVATAR_STYLES)[number];

export function nextThemePreference(shown: ThemePreference): ThemePreference {
  return after(shown, THEME_PREFERENCES);
}

/** Returns the style in which avatars are drawn, also if the stored one is unknown. */
export function shownAvatarStyle(stored: string): AvatarStyle {
  return AVATAR_STYLES.find((style) => style === stored) ?? 'gradient';
}

export function nextAvatarStyle(shown: AvatarStyle): AvatarStyle {
  return after(shown, AVATAR_STYLES);
}

/** Returns the user's choice if that language is available, or null to follow the device. */
export function chosenLanguage(preferred: string | null): LanguageCode | null {
  return SUPPORTED_LANGUAGE_CODES.find((code) => code === preferred) ?? null;
}

export function shownLanguage(preferred: string | null, deviceLanguage: LanguageCode): string {
  const chosen = chosenLanguage(preferred);
  if (chosen) return getLanguageNativeName(chosen);
  const automatic = t('settingsLanguage.automatic');
  return preferred === null
    ? t('common.withNote', { text: automatic, note: getLanguageNativeName(deviceLanguage) })
    : automatic;
}

function after<T>(current: T, cycle: readonly [T, ...T[]]): T {
  return cycle[(cycle.indexOf(current) + 1) % cycle.length] ?? cycle[0];
}
