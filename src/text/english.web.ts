/** In a browser, whoever is not signed in yet waits for the texts of that screen alone. */
import { first } from './en/first';
import type { EnglishTexts } from './textRuntime';

export const english: EnglishTexts = {
  first,
  home: () => import(/* webpackChunkName: 'en-home' */ './en/home').then(({ home }) => home),
  pages: () => import(/* webpackChunkName: 'en-pages' */ './en/pages').then(({ pages }) => pages),
};
