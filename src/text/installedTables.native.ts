import { readLargeText } from '@/platform/largeText';
import type { Translations } from './installedTables';
import { withPlainTexts } from './plainTexts';
import type { LanguageTables } from './textRuntime';
import { joinTables, type TextTable } from './textTable';

/** On phones, most texts of a language come from one file, and its modules hold the others. */
export function installedTables(tables: Translations): Translations {
  const installed = (code: keyof Translations): LanguageTables => ({
    first: async () => {
      const parts = Object.values(tables[code]).map((load) => load());
      const [texts, ...computed] = await Promise.all([readLargeText(code), ...parts]);
      return withPlainTexts(computed.reduce<TextTable>(joinTables, {}), JSON.parse(texts));
    },
    home: async () => ({}),
    pages: async () => ({}),
  });
  return {
    de: installed('de'),
    es: installed('es'),
    fr: installed('fr'),
    it: installed('it'),
    ja: installed('ja'),
    ko: installed('ko'),
    pt: installed('pt'),
    ru: installed('ru'),
    'zh-Hans': installed('zh-Hans'),
    'zh-Hant': installed('zh-Hant'),
  };
}
