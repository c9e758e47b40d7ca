/** In a browser the English texts load in parts, so that the sign-in screen only waits for its own. */
import { first } from './en/first';
import type { EnglishTexts } from './textRuntime';

export const english: EnglishTexts = {
  first,
  home: () => import(/* webpackChunkName: 'en-home' */ './en/home').then(({ home }) => home),
  pages: () => import(/* webpackChunkName: 'en-pages' */ './en/pages').then(({ pages }) => pages),
};
