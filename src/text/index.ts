/**
 * The interface's words: `t` gives the text under a dotted key in the current language.
 * Compiled components render again when the language, the day or the time zone changes; one marked 'use no memo' must
 * call `useLanguage`.
 */
import { createElement, type ReactNode, useEffect, useSyncExternalStore } from 'react';
import { deviceLocales } from '@/platform/deviceLocales';
import { loadSettings } from '@/sync/settings/persistence';
import { watchCalendar } from '@/utils/watchCalendar';
import { en } from './en';
import type { LanguageCode } from './languageCodes';
import { languageTables } from './languageTables';
import { forgetRendered, TextsContext } from './renderMemory';
import { createTextRuntime } from './textRuntime';
import type { EntryAt, KeyOf } from './textTable';

export {
  getLanguageNativeName,
  type LanguageCode,
  resolveDeviceLanguage,
  SUPPORTED_LANGUAGE_CODES,
} from './languageCodes';

export type TextKey = KeyOf<typeof en>;

type ParamsOf<Key extends TextKey> =
  EntryAt<typeof en, Key> extends (params: infer Params extends object) => string ? [params: Params] : [];

const runtime = createTextRuntime({
  english: en,
  tables: languageTables,
  deviceLocales,
  preferredLanguage: loadSettings().settings.preferredLanguage,
});

// Must be the first listener, so that the caches are empty when the others render.
runtime.subscribe(forgetRendered);

/** Screen readers take their voice from it, fonts the shape of Han characters, and Korean its line breaks. */
function markPageLanguage(): void {
  if (typeof document !== 'undefined') document.documentElement.lang = runtime.texts().language;
}
markPageLanguage();
runtime.subscribe(markPageLanguage);

/** Falls back to English. */
export function t<Key extends TextKey>(key: Key, ...params: ParamsOf<Key>): string;
export function t(key: TextKey, params?: object): string {
  return runtime.lookUp(key, params);
}

/**
 * For a key that arrives as data, so that the compiler cannot check it or its values. An unknown key is returned as it
 * is.
 */
export function textForKey(key: string, params?: object): string {
  return runtime.lookUp(key, params);
}

export function getCurrentLanguage(): LanguageCode {
  return runtime.texts().language;
}

/** Anything but a language's code follows the device. The preference itself is stored by the caller. */
export const setCurrentLanguage = runtime.setLanguage;

/** The first frame waits for this, so that nobody sees English flash by before their own language. */
export const textsReady = runtime.ready;

export function useLanguage(): LanguageCode {
  return useSyncExternalStore(runtime.subscribe, runtime.texts, runtime.texts).language;
}

/**
 * Renders every compiled component below it again when the texts change, or the day or time zone in which they tell the
 * time: otherwise "Today" would stay on screen overnight.
 */
export function LanguageProvider({ children }: { children: ReactNode }) {
  const texts = useSyncExternalStore(runtime.subscribe, runtime.texts, runtime.texts);
  useEffect(() => watchCalendar(runtime.refresh), []);
  return createElement(TextsContext, { value: texts }, children);
}
