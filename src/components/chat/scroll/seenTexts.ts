/**
 * Finds the texts that the reader sees, or has selected, again after other elements show them: those of a finished
 * message, which takes the place of the streamed answer.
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

/** `before` counts the same words that stand before them in the row. */
type SelectedWords = { words: string; before: number };

export function selectedWordsIn(row: Element | null): SelectedWords | null {
  const selection = getSelection();
  if (!row || !selection || selection.isCollapsed) return null;
  const range = selection.getRangeAt(0).cloneRange();
  const words = range.toString();
  if (!words || !row.contains(range.commonAncestorContainer)) return null;
  range.collapse(true);
  range.setStart(row, 0);
  return { words, before: range.toString().split(words).length - 1 };
}

/** Changes nothing if the words are not there any more. */
export function selectWords(list: HTMLElement, { words, before }: SelectedWords): void {
  const rows = [...list.querySelectorAll('[data-anchor-key]')];
  const row = rows.findLast(({ textContent }) => textContent.includes(words));
  if (!row) return;
  const earlier = row.textContent.split(words).slice(0, before + 1);
  const from = earlier.join(words).length;
  const range = new Range();
  const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  for (let at = 0, node = texts.nextNode(); node; node = texts.nextNode()) {
    const start = from - at;
    const end = start + words.length;
    const { length } = node.textContent ?? '';
    if (start >= 0 && start < length) range.setStart(node, start);
    if (end > 0 && end <= length) range.setEnd(node, end);
    at += length;
  }
  const selection = getSelection();
  selection?.removeAllRanges();
  selection?.addRange(range);
  // On touch screens, browsers select nothing in a finished message: a long press has its own way there.
  if (!String(selection)) selection?.removeAllRanges();
}

function textsIn(row: Element): Element[] {
  return [...row.querySelectorAll('[dir=auto]')];
}
