/**
 * A stand-in for the markdown parser. It knows paragraphs, headings, lists, fenced code and the agent's option lists, and
 * within a line strong text and code; everything else stays as it was written.
 */

export type PlainSpan = { text: string; style?: 'strong' | 'code' };

export type PlainListItem = { marker: string; nested: boolean; spans: PlainSpan[] };

export type PlainBlock =
  | { type: 'text' | 'header'; spans: PlainSpan[] }
  | { type: 'list'; items: PlainListItem[] }
  | { type: 'code-block'; content: string }
  | { type: 'options'; items: string[] };

const FENCE = '```';
const HEADING = /^#{1,6}\s+(?=\S)/;
const LIST_ITEM = /^(\s*)(?:[-*+]|(\d+\.))\s+(\S.*)$/;
const OPTION = /^\s*<option>(.+)<\/option>\s*$/;
/** With its group, so that a split keeps the marked pieces, at the odd places. */
const MARKED = /(`[^`\n]+`|\*\*[^*\n]+\*\*)/;

export function plainBlocks(markdown: string): PlainBlock[] {
  const lines = markdown.split(/\r?\n/);
  const blocks: PlainBlock[] = [];
  let paragraph: string[] = [];
  let at = 0;

  const endParagraph = () => {
    if (paragraph.length > 0) blocks.push(paragraphBlock(paragraph));
    paragraph = [];
  };
  /** What is left open runs to the end of the text. */
  const linesUntil = (closing: string) => {
    const from = at;
    while (at < lines.length && lines[at]?.trim() !== closing) at += 1;
    at += 1;
    return lines.slice(from, at - 1);
  };

  while (at < lines.length) {
    const written = lines[at] ?? '';
    const line = written.trim();
    at += 1;
    if (line.startsWith(FENCE)) {
      endParagraph();
      const content = linesUntil(FENCE).join('\n');
      if (content) blocks.push({ type: 'code-block', content });
    } else if (line === '<options>') {
      endParagraph();
      const items = linesUntil('</options>').flatMap((item) => OPTION.exec(item)?.[1] ?? []);
      if (items.length > 0) blocks.push({ type: 'options', items });
    } else if (HEADING.test(line)) {
      endParagraph();
      blocks.push({ type: 'header', spans: spansOf(line.replace(HEADING, '')) });
    } else if (LIST_ITEM.test(written)) {
      endParagraph();
      const items = [listItem(written)];
      for (; LIST_ITEM.test(lines[at] ?? ''); at += 1) items.push(listItem(lines[at] ?? ''));
      blocks.push({ type: 'list', items });
    } else if (line) paragraph.push(written);
    else endParagraph();
  }
  endParagraph();
  return blocks;
}

function paragraphBlock(lines: readonly string[]): PlainBlock {
  const text = lines.join('\n');
  // A table can be read only while its lines stay whole.
  const isTable = lines.length > 1 && lines.every((line) => line.startsWith('|'));
  return isTable ? { type: 'code-block', content: text } : { type: 'text', spans: spansOf(text) };
}

function listItem(line: string): PlainListItem {
  const [, indent, marker = '•', text = ''] = LIST_ITEM.exec(line) ?? [];
  return { marker, nested: !!indent, spans: spansOf(text) };
}

function spansOf(text: string): PlainSpan[] {
  return text.split(MARKED).flatMap((piece, index): PlainSpan | [] => {
    if (index % 2 === 0) return piece ? { text: piece } : [];
    return piece.startsWith('`')
      ? { text: piece.slice(1, -1), style: 'code' }
      : { text: piece.slice(2, -2), style: 'strong' };
  });
}
