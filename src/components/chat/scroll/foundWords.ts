/** Finds the words of a search in a row of the document's list, and marks them. */
import { getActiveTheme } from '@/theme/activeTheme';

const MARK = 'norvo-found-words';
/** As long as the row is highlighted. */
const MARKED_MS = 4000;

/** What a search has found in a message. */
export type FoundWords = {
  words: string;
  /** Where in the message they begin, from 0 to 1, for a list that can't look into its rows. */
  share: number;
};

type Letter = { node: Text; at: number };

/** Returns null for what the row doesn't show, or not yet. A row without the whole search may still contain a word of it. */
export function findWords(row: Element, words: string): Range | null {
  const { text, letters } = readLetters(row);
  for (const wanted of wantedIn(words)) {
    const from = text.indexOf(wanted);
    const [first, last] = [letters[from], letters[from + wanted.length - 1]];
    if (!first || !last) continue;
    const range = new Range();
    range.setStart(first.node, first.at);
    range.setEnd(last.node, last.at + 1);
    return range;
  }
  return null;
}

export function findShare(text: string, words: string): number {
  const lowered = lowerCase(text);
  const at = wantedIn(words).map((wanted) => lowered.indexOf(wanted));
  return Math.max(0, at.find((place) => place >= 0) ?? 0) / Math.max(1, text.length);
}

/**
 * Marks the words without changing the document, which belongs to React. Older browsers can't do this, and only highlight
 * the row.
 */
export function markWords(range: Range): void {
  if (!('highlights' in CSS)) return;
  const { base, on } = getActiveTheme().colors.accent;
  const rule = document.getElementById(MARK) ?? document.head.appendChild(document.createElement('style'));
  rule.id = MARK;
  rule.textContent = `::highlight(${MARK}) { background-color: ${base}; color: ${on}; }`;
  const mark = new Highlight(range);
  CSS.highlights.set(MARK, mark);
  setTimeout(() => CSS.highlights.get(MARK) === mark && CSS.highlights.delete(MARK), MARKED_MS);
}

/** A wide table or a formula may have them beyond its edge. */
export function scrollSideways(range: Range, list: Element): void {
  for (let part = range.startContainer.parentElement; part && part !== list; part = part.parentElement) {
    const found = range.getBoundingClientRect();
    const frame = part.getBoundingClientRect();
    const isHidden = found.right > frame.right || found.left < frame.left;
    if (isHidden && part.scrollWidth > part.clientWidth)
      part.scrollLeft += found.left - frame.left - frame.width / 3;
  }
}

/** The whole search first, then its words, the longest first. */
function wantedIn(words: string): string[] {
  const whole = lowerCase(words).replace(/\s+/g, ' ').trim();
  return whole ? [whole, ...whole.split(' ').sort((a, b) => b.length - a.length)] : [];
}

/** The one letter that grows in lower case would shift all places behind it. */
function lowerCase(text: string): string {
  return text.replaceAll('İ', 'I').toLowerCase();
}

/** The text on the screen, with a single space for any other one and between two paragraphs. */
function readLetters(row: Element): { text: string; letters: (Letter | undefined)[] } {
  const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  const letters: (Letter | undefined)[] = [];
  let text = '';
  let paragraph: Element | null | undefined = null;
  const add = (letter: string, place?: Letter) => {
    if (letter === ' ' && text.endsWith(' ')) return;
    text += letter;
    letters.push(place);
  };
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    if (!(node instanceof Text)) continue;
    const own = node.parentElement?.closest('[dir=auto]');
    if (own !== paragraph) add(' ');
    paragraph = own;
    const lowered = lowerCase(node.data);
    for (let at = 0; at < lowered.length; at++)
      add(/\s/.test(lowered.charAt(at)) ? ' ' : lowered.charAt(at), { node, at });
  }
  return { text, letters };
}
