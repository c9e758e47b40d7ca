/** Settings that a press takes one step further, and what their rows say. */
import type { LocalSettings } from '@/sync/settings/localSettings';
import { getLanguageNativeName, type LanguageCode, SUPPORTED_LANGUAGE_CODES, t } from '@/text';

type ThemePreference = LocalSettings['themePreference'];

const THEME_PREFERENCES = ['adaptive', 'light', 'dark'] as const satisfies readonly ThemePreference[];
const AVATAR_STYLES = ['pixelated', 'gradient', 'brutalist'] as const;

export type AvatarStyle = (typeof AVATAR_STYLES)[number];

export function nextThemePreference(shown: ThemePreference): ThemePreference {
  return after(shown, THEME_PREFERENCES);
}

/** Avatars are drawn so where the stored style is unknown. */
export function shownAvatarStyle(stored: string): AvatarStyle {
  return AVATAR_STYLES.find((style) => style === stored) ?? 'gradient';
}

export function nextAvatarStyle(shown: AvatarStyle): AvatarStyle {
  return after(shown, AVATAR_STYLES);
}

/** The user's choice as one of the offered languages; null follows the device. */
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
