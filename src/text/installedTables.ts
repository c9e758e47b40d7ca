import type { LanguageCode } from './languageCodes';
import type { LanguageTables } from './textRuntime';

export type Translations = Record<Exclude<LanguageCode, 'en'>, LanguageTables>;

/** Browsers load the tables as they are. */
export const installedTables = (tables: Translations): Translations => tables;
