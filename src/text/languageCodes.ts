/** The interface's languages, and which of them a stored preference or a device's locales ask for. */
import type { DeviceLocale } from '@/platform/deviceLocales';

export type LanguageCode =
  'en' | 'ru' | 'es' | 'it' | 'pt' | 'zh-Hans' | 'zh-Hant' | 'ja' | 'ko' | 'de' | 'fr';

type Language = { code: LanguageCode; nativeName: string; englishName: string };

export const DEFAULT_LANGUAGE: LanguageCode = 'en';

export const SUPPORTED_LANGUAGES: Readonly<Record<LanguageCode, Language>> = {
  en: { code: 'en', nativeName: 'English', englishName: 'English' },
  ru: { code: 'ru', nativeName: 'Русский', englishName: 'Russian' },
  es: { code: 'es', nativeName: 'Español', englishName: 'Spanish' },
  it: { code: 'it', nativeName: 'Italiano', englishName: 'Italian' },
  pt: { code: 'pt', nativeName: 'Português', englishName: 'Portuguese' },
  'zh-Hans': { code: 'zh-Hans', nativeName: '中文(简体)', englishName: 'Chinese (Simplified)' },
  'zh-Hant': { code: 'zh-Hant', nativeName: '中文(繁體)', englishName: 'Chinese (Traditional)' },
  ja: { code: 'ja', nativeName: '日本語', englishName: 'Japanese' },
  ko: { code: 'ko', nativeName: '한국어', englishName: 'Korean' },
  de: { code: 'de', nativeName: 'Deutsch', englishName: 'German' },
  fr: { code: 'fr', nativeName: 'Français', englishName: 'French' },
};

export const SUPPORTED_LANGUAGE_CODES: readonly LanguageCode[] = Object.values(SUPPORTED_LANGUAGES).map(
  ({ code }) => code,
);

/** Languages that were offered once: a preference for them that is still stored starts the app in English. */
const WITHDRAWN_LANGUAGES = ['pl', 'ca'];

const TRADITIONAL_CHINESE_REGIONS = ['TW', 'HK', 'MO'];

export function isLanguageCode(code: string): code is LanguageCode {
  return Object.hasOwn(SUPPORTED_LANGUAGES, code);
}

export function getLanguageNativeName(code: LanguageCode): string {
  return SUPPORTED_LANGUAGES[code].nativeName;
}

export function getLanguageEnglishName(code: LanguageCode): string {
  return SUPPORTED_LANGUAGES[code].englishName;
}

export function resolveStoredLanguage(
  stored: string | null | undefined,
  locales: readonly DeviceLocale[] | null | undefined,
): LanguageCode {
  if (stored && isLanguageCode(stored)) return stored;
  if (stored && WITHDRAWN_LANGUAGES.includes(stored)) return 'en';
  return resolveDeviceLanguage(locales);
}

/** The first locale that names one of the languages decides; Chinese always does. */
export function resolveDeviceLanguage(locales: readonly DeviceLocale[] | null | undefined): LanguageCode {
  for (const locale of locales ?? []) {
    const subtags = (locale.languageTag ?? '').split(/[-_]/);
    const language = (locale.languageCode || subtags[0] || '').toLowerCase();
    if (language === 'zh') return chineseScript(locale, subtags.slice(1));
    if (isLanguageCode(language)) return language;
  }
  return DEFAULT_LANGUAGE;
}

function chineseScript(locale: DeviceLocale, subtags: readonly string[]): LanguageCode {
  const script = (locale.scriptCode || subtags.find((subtag) => /^han[st]$/i.test(subtag)))?.toLowerCase();
  if (script === 'hant') return 'zh-Hant';
  if (script === 'hans') return 'zh-Hans';
  const region = (locale.regionCode || subtags.find((subtag) => /^[a-z]{2}$/i.test(subtag)))?.toUpperCase();
  return region && TRADITIONAL_CHINESE_REGIONS.includes(region) ? 'zh-Hant' : 'zh-Hans';
}
