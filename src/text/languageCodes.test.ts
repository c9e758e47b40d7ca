import { expect, test } from 'vitest';
import type { DeviceLocale } from '@/platform/deviceLocales';
import { resolveDeviceLanguage, resolveStoredLanguage } from './languageCodes';

const tagged = (...tags: string[]): DeviceLocale[] => tags.map((languageTag) => ({ languageTag }));

test.each<[string, DeviceLocale[] | null, string]>([
  ['nothing known', null, 'en'],
  ['no offered language', tagged('pl-PL', ''), 'en'],
  ['the first offered one', tagged('pl-PL', 'fr-FR', 'de-DE'), 'fr'],
  ['a name every object has', tagged('constructor', 'it'), 'it'],
  ['Chinese decides before a later one', tagged('zh-CN', 'en-US'), 'zh-Hans'],
  ['Taiwan', tagged('pl-PL', 'zh-TW'), 'zh-Hant'],
  ['Hong Kong, written with "_"', tagged('zh_HK'), 'zh-Hant'],
  ['Singapore', tagged('zh-SG'), 'zh-Hans'],
  ['no script or region', tagged('zh'), 'zh-Hans'],
  ['the script before the region', tagged('zh-Hant-CN'), 'zh-Hant'],
  ['the script before the region', tagged('zh-Hans-HK'), 'zh-Hans'],
  ['the fields before the tag', [{ languageTag: 'zh-CN', languageCode: 'ZH', regionCode: 'mo' }], 'zh-Hant'],
])('device language: %s', (_case, locales, language) => {
  expect(resolveDeviceLanguage(locales)).toBe(language);
});

test.each([
  ['zh-Hant', 'zh-Hant'],
  ['pl', 'en'],
  ['ca', 'en'],
  [null, 'fr'],
  ['', 'fr'],
  ['zh', 'fr'],
  ['toString', 'fr'],
])('stored preference %s on a French device', (stored, language) => {
  expect(resolveStoredLanguage(stored, tagged('fr-FR'))).toBe(language);
});
