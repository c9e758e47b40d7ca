/**
 * Where each language's texts come from. English is always there; every other language is fetched when it is first
 * chosen, part by part.
 */
import type { LanguageCode } from './languageCodes';
import type { LanguageTables } from './textRuntime';

export const languageTables: Record<Exclude<LanguageCode, 'en'>, LanguageTables> = {
  de: {
    first: () => import(/* webpackChunkName: 'de-first' */ './de/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'de-home' */ './de/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'de-pages' */ './de/pages').then(({ pages }) => pages),
  },
  es: {
    first: () => import(/* webpackChunkName: 'es-first' */ './es/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'es-home' */ './es/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'es-pages' */ './es/pages').then(({ pages }) => pages),
  },
  fr: {
    first: () => import(/* webpackChunkName: 'fr-first' */ './fr/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'fr-home' */ './fr/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'fr-pages' */ './fr/pages').then(({ pages }) => pages),
  },
  it: {
    first: () => import(/* webpackChunkName: 'it-first' */ './it/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'it-home' */ './it/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'it-pages' */ './it/pages').then(({ pages }) => pages),
  },
  ja: {
    first: () => import(/* webpackChunkName: 'ja-first' */ './ja/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'ja-home' */ './ja/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'ja-pages' */ './ja/pages').then(({ pages }) => pages),
  },
  ko: {
    first: () => import(/* webpackChunkName: 'ko-first' */ './ko/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'ko-home' */ './ko/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'ko-pages' */ './ko/pages').then(({ pages }) => pages),
  },
  pt: {
    first: () => import(/* webpackChunkName: 'pt-first' */ './pt/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'pt-home' */ './pt/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'pt-pages' */ './pt/pages').then(({ pages }) => pages),
  },
  ru: {
    first: () => import(/* webpackChunkName: 'ru-first' */ './ru/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'ru-home' */ './ru/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'ru-pages' */ './ru/pages').then(({ pages }) => pages),
  },
  'zh-Hans': {
    first: () => import(/* webpackChunkName: 'zhHans-first' */ './zhHans/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'zhHans-home' */ './zhHans/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'zhHans-pages' */ './zhHans/pages').then(({ pages }) => pages),
  },
  'zh-Hant': {
    first: () => import(/* webpackChunkName: 'zhHant-first' */ './zhHant/first').then(({ first }) => first),
    home: () => import(/* webpackChunkName: 'zhHant-home' */ './zhHant/home').then(({ home }) => home),
    pages: () => import(/* webpackChunkName: 'zhHant-pages' */ './zhHant/pages').then(({ pages }) => pages),
  },
};
