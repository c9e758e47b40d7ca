import { dictationSeparator } from './dictationDraft';

/** One text from the texts of consecutive stretches of speech. */
export function joinSegmentTexts(texts: readonly string[]): string {
  return texts.reduce((joined, text) => {
    const next = text.trim();
    return joined + dictationSeparator(joined, next) + next;
  }, '');
}
