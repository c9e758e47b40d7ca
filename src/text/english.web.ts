/** In a browser, whoever is not signed in yet waits for the texts of that screen alone. */
import { common } from './en/common';
import { errors } from './en/errors';
import { shell } from './en/shell';
import { signIn } from './en/signIn';
import type { EnglishTexts } from './textRuntime';

export const english: EnglishTexts = {
  first: { ...common, ...errors, ...shell, ...signIn },
  loadAll: () => import(/* webpackChunkName: 'english' */ './en').then(({ en }) => en),
};
