/**
 * Finds the texts that the reader sees again after other elements show them: those of a finished message, which takes
 * the place of the streamed answer.
 */
import { readingLineOf } from './readerPlace';

/** `fromEnd` counts the equal texts that follow within the same row: a long answer may have lost its beginning. */
type SeenText = { words: string; fromEnd: number; top: number };

/** The first ones may read otherwise once the message is finished. */
const CANDIDATES = 8;

/** Empty unless the row is at the reading line. */
export function seenTextsOf(list: HTMLElement, row: Element | null): SeenText[] {
  const line = readingLineOf(list);
  if (!row || row.getBoundingClientRect().top > line || row.getBoundingClientRect().bottom < line) return [];
  const texts = textsIn(row);
  const first = texts.findIndex((text) => text.getBoundingClientRect().bottom > line);
  if (first < 0) return [];
  return texts.slice(first, first + CANDIDATES).map((text, index) => {
    const words = text.textContent;
    const fromEnd = texts.slice(first + index + 1).filter(({ textContent }) => textContent === words).length;
    return { words, fromEnd, top: text.getBoundingClientRect().top };
  });
}

/** Returns how far the texts have moved on the screen, or null if none of them is there any more. */
export function shiftOfTexts(list: HTMLElement, seen: readonly SeenText[]): number | null {
  if (seen.length === 0) return null;
  const rows = [...list.querySelectorAll('[data-anchor-key]')].reverse();
  for (const row of rows) {
    const texts = textsIn(row);
    for (const { words, fromEnd, top } of seen) {
      const text = texts.filter(({ textContent }) => textContent === words).at(-1 - fromEnd);
      if (text) return text.getBoundingClientRect().top - top;
    }
  }
  return null;
}

function textsIn(row: Element): Element[] {
  return [...row.querySelectorAll('[dir=auto]')];
}
