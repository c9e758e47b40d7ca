/** The texts of each language but English, fetched when it is chosen. */
import type { en } from './en';
import type { LanguageCode } from './languageCodes';
import type { Translation } from './textTable';

export const languageTables: Record<Exclude<LanguageCode, 'en'>, () => Promise<Translation<typeof en>>> = {
  de: async () => (await import('./de')).de,
  es: async () => (await import('./es')).es,
  fr: async () => (await import('./fr')).fr,
  it: async () => (await import('./it')).it,
  ja: async () => (await import('./ja')).ja,
  ko: async () => (await import('./ko')).ko,
  pt: async () => (await import('./pt')).pt,
  ru: async () => (await import('./ru')).ru,
  'zh-Hans': async () => (await import('./zhHans')).zhHans,
  'zh-Hant': async () => (await import('./zhHant')).zhHant,
};
