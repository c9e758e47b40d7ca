/** A short title for a thread, from whatever an agent wrote about it. */

const TITLE_MAX_CHARS = 40;
/** A title comes from a line's beginning, and some of the patterns are slow on a line of pasted data. */
const LINE_MAX_CHARS = 1000;

const SENTENCE_END = /[。！？；!?;]|\.(?:\s|$)/;
const PATH_WORD =
  /^["'“”‘’「」『』，,。:：;；]*(?:\/[^"'“”‘’「」『』，,。:：;；]|~\/|\.\.?\/|[A-Za-z]:[\\/])/;
const INNERMOST_PARENTHESES = /[(（]([^()（）]*)[)）]/g;
/** How a file is to be written says nothing of what it is about. */
const FORMAT_WORD = /(?:[用以]\s*)?markdown|utf-?8/gi;

/** The marks of emphasis, code, headings, quotes and lists, but not a list's numbers: they may be all that differs. */
const MARKS = /\*\*|__|`|^[ \t]*(?:#+|[>*+-])[ \t]+/gm;

export const MARKDOWN_LINK = /\[([^[\]]*)\]\([^()]*\)/g;

/** All words of a title on one line, where one thread must be told from another, or is renamed. */
export function wholeThreadTitle(title: string): string {
  return title.replace(MARKS, '').replace(/\s+/g, ' ').trim();
}

/** Empty when the text holds nothing but marks and paths. */
export function threadTitleFromText(text: string | null | undefined): string {
  for (const written of (text ?? '').split('\n')) {
    const line = withoutTechnicalWords(withoutPaths(withoutMarks(written.slice(0, LINE_MAX_CHARS))));
    if (line) return firstSentence(line);
  }
  return '';
}

function withoutMarks(line: string): string {
  return line
    .trim()
    .replace(/^#+\s*/, '')
    .replace(/^[>*+-]\s+/, '')
    .replace(/^\d+(?:\.\s|、)\s*/, '')
    .replace(MARKDOWN_LINK, '$1')
    .replace(/\*\*|__|`/g, '');
}

function withoutPaths(line: string): string {
  const isPath = (word: string) => PATH_WORD.test(word);
  return line
    .replace(INNERMOST_PARENTHESES, (group, inside: string) =>
      inside.split(/\s+/).some(isPath) ? '' : group,
    )
    .split(/\s+/)
    .filter((word) => word && !isPath(word))
    .join(' ');
}

/** A line that is nothing but an aside keeps its words. */
function withoutTechnicalWords(line: string): string {
  let depth = 0;
  let outside = '';
  for (const char of line) {
    if ('(（'.includes(char)) depth += 1;
    else if (depth === 0) outside += char;
    else if (')）'.includes(char)) depth -= 1;
  }
  const left = outside.replace(FORMAT_WORD, ' ').replace(/\s+/g, ' ').trim();
  return left || line.replace(/^[(（]+|[)）]+$/g, '').trim();
}

function firstSentence(line: string): string {
  const [sentence = ''] = line.split(SENTENCE_END, 1);
  const chars = [
    ...sentence
      .trim()
      .replace(/[：:，,]+$/, '')
      .trim(),
  ];
  return chars.length > TITLE_MAX_CHARS ? `${chars.slice(0, TITLE_MAX_CHARS).join('')}…` : chars.join('');
}
