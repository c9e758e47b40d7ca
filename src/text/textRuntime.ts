/** Keeps the current language with its texts, looks texts up, and notifies its listeners when either changes. */
import type { DeviceLocale } from '@/platform/deviceLocales';
import { createListeners } from '@/utils/listeners';
import {
  isLanguageCode,
  type LanguageCode,
  resolveDeviceLanguage,
  resolveStoredLanguage,
} from './languageCodes';
import { findEntry, type TextTable } from './textTable';

/** Replaced at every change, never written to, so that each change shows as a new record. */
type Texts = { readonly language: LanguageCode; readonly table: TextTable };

export type TextRuntime = {
  lookUp(key: string, params?: object): string;
  texts(): Texts;
  setLanguage(code: string | null | undefined): void;
  /** Notifies the listeners as a change of language does, for what else the texts on screen depend on. */
  refresh(): void;
  subscribe(listener: () => void): () => void;
  /** Resolves once the texts of the chosen language are in place. Never rejects. */
  ready(): Promise<void>;
};

export function createTextRuntime({
  english,
  tables,
  deviceLocales,
  preferredLanguage,
}: {
  english: TextTable;
  /** Of the other languages. */
  tables: Partial<Record<LanguageCode, () => Promise<TextTable>>>;
  deviceLocales: () => readonly DeviceLocale[];
  preferredLanguage: string | null;
}): TextRuntime {
  const listeners = createListeners('language');
  let texts: Texts = { language: 'en', table: english };
  let arrival = Promise.resolve();
  /** The chosen language, if its texts couldn't be fetched. */
  let missing: LanguageCode | undefined;

  function show(change: Partial<Texts>): void {
    texts = { ...texts, ...change };
    listeners.emit();
  }

  async function fetchTexts(language: LanguageCode): Promise<void> {
    // A browser that can't fetch them now shows English; choosing the language again tries again.
    const table = await tables[language]?.().catch(() => null);
    if (table === undefined || texts.language !== language) return;
    missing = table ? undefined : language;
    show({ table: table ?? english });
  }

  function choose(language: LanguageCode): void {
    // The new code counts at once, while the texts on screen stay until the new ones arrive.
    show(language === 'en' ? { language, table: english } : { language });
    arrival = fetchTexts(language);
  }

  choose(resolveStoredLanguage(preferredLanguage, deviceLocales()));

  return {
    lookUp: (key, params) => {
      try {
        const entry = findEntry(texts.table, key) ?? findEntry(english, key);
        if (typeof entry === 'function') return entry(params);
        return typeof entry === 'string' ? entry : key;
      } catch {
        // The entry needs values that the caller did not give: a screen shows the key rather than fail.
        return key;
      }
    },
    texts: () => texts,
    setLanguage: (code) => {
      const language = code && isLanguageCode(code) ? code : resolveDeviceLanguage(deviceLocales());
      if (language !== texts.language || language === missing) choose(language);
    },
    refresh: () => show({}),
    subscribe: listeners.subscribe,
    ready: () => arrival,
  };
}
