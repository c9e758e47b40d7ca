/**
 * Where each language's texts come from. English is always there; every other language is a bundle of its
 * own, fetched and built when it is first chosen.
 */
import type { LanguageCode } from './languageCodes';
import type { TextTable } from './textTable';

export type LoadTextTable = () => Promise<TextTable>;

export const languageTables: Record<Exclude<LanguageCode, 'en'>, LoadTextTable> = {
  de: () => import(/* webpackChunkName: 'de' */ './de').then(({ de }) => de),
  es: () => import(/* webpackChunkName: 'es' */ './es').then(({ es }) => es),
  fr: () => import(/* webpackChunkName: 'fr' */ './fr').then(({ fr }) => fr),
  it: () => import(/* webpackChunkName: 'it' */ './it').then(({ it }) => it),
  ja: () => import(/* webpackChunkName: 'ja' */ './ja').then(({ ja }) => ja),
  ko: () => import(/* webpackChunkName: 'ko' */ './ko').then(({ ko }) => ko),
  pt: () => import(/* webpackChunkName: 'pt' */ './pt').then(({ pt }) => pt),
  ru: () => import(/* webpackChunkName: 'ru' */ './ru').then(({ ru }) => ru),
  'zh-Hans': () => import(/* webpackChunkName: 'zhHans' */ './zhHans').then(({ zhHans }) => zhHans),
  'zh-Hant': () => import(/* webpackChunkName: 'zhHant' */ './zhHant').then(({ zhHant }) => zhHant),
};
