/** Holds the current language with its texts, looks texts up, and tells its listeners when either changes. */
import type { DeviceLocale } from '@/platform/deviceLocales';
import { createListeners } from '@/utils/listeners';
import {
  isLanguageCode,
  type LanguageCode,
  resolveDeviceLanguage,
  resolveStoredLanguage,
} from './languageCodes';
import type { LoadTextTable } from './languageTables';
import { findEntry, type TextTable } from './textTable';

/** Replaced at every change, never written to, so that each change shows as a new record. */
export type Texts = { readonly language: LanguageCode; readonly table: TextTable };

/** `loadAll` where the first ones are not all. */
export type EnglishTexts = { first: TextTable; loadAll?: () => Promise<TextTable> };

export type TextRuntime = {
  /** Blank for a text that is still to come. */
  lookUp(key: string, params?: object): string;
  texts(): Texts;
  setLanguage(code: string | null | undefined): void;
  subscribe(listener: () => void): () => void;
  /** Settles, and never fails, once the texts of the chosen language are in place. */
  ready(): Promise<void>;
  /** Settles once every English text is there. After a failure the next call tries again. */
  loadAll(): Promise<void>;
};

export function createTextRuntime(parts: {
  english: EnglishTexts;
  tables: Partial<Record<LanguageCode, LoadTextTable>>;
  deviceLocales: () => readonly DeviceLocale[];
  preferredLanguage: string | null;
}): TextRuntime {
  const { tables, deviceLocales } = parts;
  let english = parts.english.first;
  let isComplete = !parts.english.loadAll;
  let completing: Promise<void> | null = null;
  const loaded = new Map<LanguageCode, TextTable>();
  const listeners = createListeners('language');
  let texts: Texts = { language: 'en', table: english };
  let arrival = Promise.resolve();

  const show = (next: Texts) => {
    texts = next;
    listeners.emit();
  };

  const choose = (language: LanguageCode) => {
    const load = tables[language];
    const table = load ? loaded.get(language) : english;
    // The new code counts at once; the texts on screen stay as they are until the new ones have arrived.
    show({ language, table: table ?? texts.table });
    arrival = Promise.resolve();
    if (table || !load) return;
    arrival = load()
      .then((arrived) => {
        loaded.set(language, arrived);
        return arrived;
      })
      // A browser that can't fetch the texts now shows English; choosing the language again tries again.
      .catch(() => english)
      .then((arrived) => {
        if (texts.language === language) show({ language, table: arrived });
      });
  };

  const complete = (all: TextTable) => {
    const table = texts.table === english ? all : texts.table;
    english = all;
    isComplete = true;
    show({ ...texts, table });
  };

  const loadAll = async () => {
    if (isComplete) return;
    completing ??=
      parts.english
        .loadAll?.()
        .then(complete)
        .finally(() => {
          completing = null;
        }) ?? null;
    await completing;
  };

  choose(resolveStoredLanguage(parts.preferredLanguage, deviceLocales()));

  return {
    lookUp: (key, params) => {
      try {
        const entry = findEntry(texts.table, key) ?? findEntry(english, key);
        if (typeof entry === 'function') return entry(params);
        if (typeof entry === 'string') return entry;
        return isComplete ? key : '';
      } catch {
        // The entry needs values that the caller did not give: a screen shows the key rather than fail.
        return key;
      }
    },
    texts: () => texts,
    setLanguage: (code) => {
      const language = code && isLanguageCode(code) ? code : resolveDeviceLanguage(deviceLocales());
      if (language !== texts.language) choose(language);
    },
    subscribe: listeners.subscribe,
    ready: () => arrival,
    loadAll,
  };
}
