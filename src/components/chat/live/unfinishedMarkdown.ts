/**
 * Completes markdown that is still being written, so that it looks as it finally will: no opening mark shows while its
 * closing one is missing.
 */
import { openFormulaStart, parseMarkdown } from '@/components/markdown/parseMarkdown';

const MARKS = /[`*[|$\\<]/;
const OPEN_LINK = /!?\[([^[\]]*)(?:\]\([^()\s]*|\]\[[^[\]]*)?$/;
const BOLD = '**';
const OPTIONS = '<options>';

/** @param markdown one paragraph, list or other part of a text, up to its last character so far */
export function asIfFinished(markdown: string): string {
  if (!MARKS.test(markdown)) return markdown;
  const lines = markdown.split('\n');
  const formula = openFormulaStart(markdown.trimEnd().split('\n'));
  if (formula !== null) return lines.slice(0, formula).join('\n');
  const type = parseMarkdown(markdown).at(-1)?.type;
  if (type === 'text') {
    const unreadable = lines.findIndex(isUnreadable);
    if (unreadable >= 0) return lines.slice(0, unreadable).join('\n');
  } else if (type !== 'header' && type !== 'list' && type !== 'numbered-list') return markdown;
  return [...lines.slice(0, -1), withMarksClosed(lines.at(-1) ?? '')].join('\n');
}

/** True for the header of a table, and for the beginning of options, which only a later line completes. */
function isUnreadable(text: string): boolean {
  const line = text.trim();
  return line.startsWith('|') || (line.startsWith('<') && OPTIONS.startsWith(line));
}

function withMarksClosed(line: string): string {
  if (line.split('`').length % 2 === 0) return line.endsWith('`') ? line.slice(0, -1) : `${line}\``;
  const text = line.replace(OPEN_LINK, '$1').replace(/(?<!\*)\*$/, '');
  if (text.split(BOLD).length % 2 === 1) return text;
  return text.endsWith(BOLD) ? text.slice(0, -BOLD.length) : text.trimEnd() + BOLD;
}
