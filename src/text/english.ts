/** The English texts of an app that is installed with all of them. */
import { en } from './en';
import type { EnglishTexts } from './textRuntime';

export const english: EnglishTexts = { first: en };
