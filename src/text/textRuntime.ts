/** Keeps the current language with its texts, looks texts up, and notifies its listeners when either changes. */
import type { DeviceLocale } from '@/platform/deviceLocales';
import { createListeners } from '@/utils/listeners';
import {
  isLanguageCode,
  type LanguageCode,
  resolveDeviceLanguage,
  resolveStoredLanguage,
} from './languageCodes';
import { findEntry, joinTables, type TextTable } from './textTable';

/** In the order in which a user needs them: to sign in, on the home, and on the other pages. */
export const TEXT_PARTS = ['first', 'home', 'pages'] as const;
type TextPart = (typeof TEXT_PARTS)[number];

export type LoadTextTable = () => Promise<TextTable>;
export type LanguageTables = Record<TextPart, LoadTextTable>;

/** `home` and `pages` are missing where `first` holds all texts. */
export type EnglishTexts = { first: TextTable } & Partial<Omit<LanguageTables, 'first'>>;

/** Replaced at every change, never written to, so that each change shows as a new record. */
type Texts = { readonly language: LanguageCode };

/** The parts that have arrived, in one table. */
type LoadedTexts = { table: TextTable; parts: number };

export type TextRuntime = {
  /** Returns an empty text for one that has not arrived yet. */
  lookUp(key: string, params?: object): string;
  texts(): Texts;
  setLanguage(code: string | null | undefined): void;
  /** Notifies the listeners as a change of language does, for what else the texts on screen depend on. */
  refresh(): void;
  subscribe(listener: () => void): () => void;
  /** Resolves once the texts of the chosen language are in place. Never rejects. */
  ready(): Promise<void>;
  /** Settles once this part and those before it are there. After a failure the next call tries again. */
  load(part: TextPart): Promise<void>;
};

export function createTextRuntime({
  english,
  tables,
  deviceLocales,
  preferredLanguage,
}: {
  english: EnglishTexts;
  tables: Partial<Record<LanguageCode, LanguageTables>>;
  deviceLocales: () => readonly DeviceLocale[];
  preferredLanguage: string | null;
}): TextRuntime {
  const { first, home, pages } = english;
  const sources: typeof tables = {
    ...tables,
    en: home && pages && { first: async () => first, home, pages },
  };
  const loaded = new Map<LanguageCode, LoadedTexts>([
    ['en', { table: first, parts: sources.en ? 1 : TEXT_PARTS.length }],
  ]);
  const listeners = createListeners('language');
  let texts: Texts = { language: 'en' };
  /** The texts on screen, which stay while another language loads. */
  let shown: LoadedTexts = loadedOf('en');
  /** An installed app has every text at hand. */
  let neededParts = shown.parts;
  let arrival = Promise.resolve();
  /** True once a text was looked up that has not arrived yet. */
  let hasMissedOne = false;

  function loadedOf(language: LanguageCode): LoadedTexts {
    return loaded.get(language) ?? { table: {}, parts: 0 };
  }

  async function fetchParts(language: LanguageCode, parts: number): Promise<void> {
    const before = loadedOf(language);
    const missing = TEXT_PARTS.slice(before.parts, parts);
    const arrived = await Promise.all(missing.map((part) => sources[language]?.[part]()));
    // Another call may have brought more meanwhile.
    if (parts > loadedOf(language).parts) {
      const table = arrived.reduce<TextTable>(
        (whole, part) => (part ? joinTables(whole, part) : whole),
        before.table,
      );
      loaded.set(language, { table, parts });
    }
  }

  function show(language: LanguageCode): void {
    shown = loadedOf(language);
    hasMissedOne = false;
    texts = { language };
    listeners.emit();
  }

  function choose(language: LanguageCode): void {
    arrival = Promise.resolve();
    if (loadedOf(language).parts >= neededParts) {
      show(language);
      return;
    }
    // The new code counts at once.
    texts = { language };
    listeners.emit();
    arrival = fetchParts(language, neededParts)
      // A browser that can't fetch the texts now shows English; choosing the language again tries again.
      .catch(() => {})
      .then(() => {
        if (texts.language === language) show(language);
      });
  }

  async function load(part: TextPart): Promise<void> {
    const parts = TEXT_PARTS.indexOf(part) + 1;
    neededParts = Math.max(neededParts, parts);
    await arrival;
    const { language } = texts;
    if (loadedOf(language).parts >= parts) return;
    await fetchParts(language, parts).catch(() => fetchParts('en', parts));
    if (texts.language !== language) return load(part);
    // No render is needed if none of the new texts was looked up before.
    if (hasMissedOne) show(language);
    else shown = loadedOf(language);
  }

  choose(resolveStoredLanguage(preferredLanguage, deviceLocales()));

  return {
    lookUp: (key, params) => {
      try {
        const own = findEntry(shown.table, key);
        hasMissedOne ||= own === undefined && shown.parts < TEXT_PARTS.length;
        const entry = own ?? findEntry(loadedOf('en').table, key);
        if (typeof entry === 'function') return entry(params);
        if (typeof entry === 'string') return entry;
        const isAllThere = Math.max(shown.parts, loadedOf('en').parts) === TEXT_PARTS.length;
        return isAllThere ? key : '';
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
    refresh: () => {
      texts = { ...texts };
      listeners.emit();
    },
    subscribe: listeners.subscribe,
    ready: () => arrival,
    load,
  };
}
