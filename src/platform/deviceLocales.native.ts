/** The languages that the phone's settings list, most preferred first. */
import { getLocales } from 'expo-localization';
import type { DeviceLocale } from './deviceLocales';

export type { DeviceLocale };

export function deviceLocales(): DeviceLocale[] {
  return getLocales().map(({ languageTag, languageCode, languageScriptCode, languageRegionCode }) => ({
    languageTag,
    languageCode,
    scriptCode: languageScriptCode,
    // The region of the language, not that of the phone: Taiwan's Chinese is the same in the US.
    regionCode: languageRegionCode,
  }));
}
