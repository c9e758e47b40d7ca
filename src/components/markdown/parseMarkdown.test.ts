/*
 * Runs markdown through the block parser and compares the result with short expected lines. A
 * helper flattens each block into its place, type and words, so that one row of a table can state
 * a whole document. Details which that sketch drops, such as whether a fence was closed, are
 * compared as full objects in the later tests.
 */
import { expect, test } from 'vitest';
import { listItems } from './listItems';
import type { MarkdownBlock, MarkdownSpan } from './markdownModel';
import { parseMarkdown } from './parseMarkdown';

const textOf = (spans: readonly MarkdownSpan[]) => spans.map(({ text }) => text).join('');

/** A block as one short line: its place, its type and its words. */
function sketch(block: MarkdownBlock): string {
  // Each level of quotation gives one `>` and each surrounding list item two spaces, so a text
  // quoted twice becomes `>>b`. A block outside both has neither field and gets no prefix.
  const place = '>'.repeat(block.quoted ?? 0) + '  '.repeat(block.listed ?? 0);
  switch (block.type) {
    case 'list':
    case 'numbered-list':
      // The place stands only before the first item. The other lines are indented by the depth of
      // their own item alone.
      return `${place}${listItems(block)
        .map(({ depth, marker, spans }) => `${'  '.repeat(depth)}${marker} ${textOf(spans)}`)
        .join('\n')}`;
    case 'header':
      return `${place}h${block.level} ${textOf(block.content)}`;
    case 'text':
      return place + textOf(block.content);
    case 'code-block':
      return `${place}${block.language ?? ''}{${block.content}}`;
    case 'table':
      // The separator differs from the pipe of the source, so a pipe that belongs to a cell, as in
      // `x|y`, can't pass for a border between cells.
      return place + [block.headers, ...block.rows].map((cells) => cells.join(' ¦ ')).join('\n');
    case 'options':
      return `${place}? ${block.items.join(' / ')}`;
    case 'horizontal-rule':
      return `${place}---`;
    default:
      // Formulas and interfaces end here, as in `math x`. Neither the source of a formula nor the
      // `incomplete` flag shows in the sketch.
      return `${place}${block.type} ${block.content}`;
  }
}

test.each([
  ['headings', '# A #\n###### B\n#c', ['h1 A', 'h6 B', '#c']],
  [
    'underlined titles',
    'Title\n===\nSub\n-----\nText\n---\n* * *',
    ['h1 Title', 'h2 Sub', 'Text', '---', '---'],
  ],
  ['paragraphs', 'a\n  b  \n\n\nc', ['a\nb', 'c']],
  ['a list', 'So:\n- a\n* b\n+ c\nText', ['So:', '• a\n• b\n• c', 'Text']],
  ['numbers as they are written', '3. a\n4) b\n9. c', ['3. a\n4. b\n9. c']],
  ['a list that leaves the counting to others', '1. a\n1. b\n\n1. c', ['1. a\n2. b\n3. c']],
  ['lists in lists', '1. a\n   - b\n     - c\n  - d\n2. e', ['1. a\n  • b\n    • c\n  • d\n2. e']],
  ['tasks', '- [ ] a\n- [x] b', ['☐ a\n☑ b']],
  [
    'the insides of an item',
    '1. a\n\n   b\n   ```js\n   c\n     d\n   ```\n\n   e\n2. f\n\ng',
    ['1. a\nb', '  js{c\n  d}', '  e', '2. f', 'g'],
  ],
  ['a year at the start of a line', 'It was\n2019. Really', ['It was\n2019. Really']],
  ['quotations', '> a\n> > b\n> ```ui\n> c\n> ```\nd', ['>a', '>>b', '>ui{c}', 'd']],
  [
    'a table',
    'T:\n| a | b |\n|:--|--:|\n| 1 | `x|y` |\n| c \\| d |\nText',
    ['T:', 'a ¦ b\n1 ¦ `x|y`\nc | d', 'Text'],
  ],
  ['a table without its outer lines', 'a|b\n-|-\n1|2', ['a ¦ b\n1 ¦ 2']],
  [
    'formulas',
    'a:\n$$\nx\n$$\n\\[ y \\\\[2pt] z \\]\n$$ a $$ b',
    ['a:', 'math x', 'math y \\\\[2pt] z', '$$ a $$ b'],
  ],
  ['a formula without an end', '$$ a\nb\n\nc', ['$$ a\nb', 'c']],
  ['options', '<options>\n <option> A </option>\n<option>B</option>\n</options>\nc', ['? A / B', 'c']],
  ['options that still come', '<options>\n<option>A</option>\n<option>B', ['? A']],
  ['other angle brackets', '<options>\nare tags', ['<options>\nare tags']],
  [
    'fences by their first and last line',
    '```json\n{"a": "```"}\n``\n```\nb',
    ['json{{"a": "```"}\n``}', 'b'],
  ],
  ['code on one line', '```npm i```\na', ['npm i\na']],
  ['markdown that is shown as code', '````md\n```js\na\n```\n````\nb', ['md{```js\na\n```}', 'b']],
  ['an interface that is shown as code', '~~~\n```ui\na\n```\n~~~\nb', ['{```ui\na\n```}', 'b']],
  [
    'references',
    'a [b][1], [C]\n\n[1]: https://d "e"\n[c]: <https://f>\n[2]: https://g',
    ['a b, C', '[2]: https://g'],
  ],
  ['nothing', ' \r\n\n', []],
])('reads %s', (_, markdown, blocks) => {
  expect(parseMarkdown(markdown).map(sketch)).toEqual(blocks);
});

// The last column tells whether the block carries `incomplete` at all. Several fence names may
// lead to one type, as `ui` and `norvo-ui` do.
test.each([
  ['ui', 'inline-ui', true],
  ['norvo-ui', 'inline-ui', true],
  ['a2ui', 'a2ui', true],
  ['application/a2ui+json', 'a2ui', true],
  ['html-widget', 'html-widget', true],
  ['mcp-ui-resource', 'mcp-ui-resource', false],
  ['norvo-submit', 'norvo-submit', false],
  ['mermaid', 'mermaid', false],
])('a fence of %s is an interface, which knows whether it is whole', (language, type, reportsEnd) => {
  // The line break at the end leaves an empty last line after splitting. The reader drops it in an
  // open fence, so the content is `{}` with and without the closing marks.
  const open = `\`\`\`${language}\n{}\n`;
  const block = { type, content: '{}' };
  expect(parseMarkdown(open)).toEqual([reportsEnd ? { ...block, incomplete: true } : block]);
  expect(parseMarkdown(`${open}\`\`\``)).toEqual([reportsEnd ? { ...block, incomplete: false } : block]);
});

test('a list of plain items carries nothing else', () => {
  const span = (text: string) => [{ styles: [], text, url: null }];
  // Bullet items are bare arrays of spans, while numbered ones wrap theirs together with the
  // number. A `quoted` or `listed` of 0 would fail here, since the parser leaves out both fields
  // at zero.
  expect(parseMarkdown('- a\n- b')).toEqual([{ type: 'list', items: [span('a'), span('b')] }]);
  expect(parseMarkdown('3. a')).toEqual([
    { type: 'numbered-list', items: [{ number: 3, spans: span('a') }] },
  ]);
});
