/** The languages that the phone's settings list, most preferred first. */
import { getLocales } from 'expo-localization';
import type { DeviceLocale } from './deviceLocales';

export type { DeviceLocale };

export function deviceLocales(): DeviceLocale[] {
  return getLocales().map(({ languageTag, languageCode, languageScriptCode, languageRegionCode }) => ({
    languageTag,
    languageCode,
    scriptCode: languageScriptCode,
    // Not where the phone is set to be, but where the language is spoken: Taiwan's Chinese is so in the US, too.
    regionCode: languageRegionCode,
  }));
}
