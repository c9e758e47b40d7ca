import { dictationSeparator } from './dictationDraft';

/** Joins the texts of consecutive stretches of speech. */
export function joinSegmentTexts(texts: readonly string[]): string {
  return texts.reduce((joined, text) => {
    const next = text.trim();
    return joined + dictationSeparator(joined, next) + next;
  }, '');
}
