import { expect, test } from 'vitest';
import { markdownPlainSegments } from './markdownPlainText';

test('each block has the range of the text that it shows', () => {
  const markdown =
    '# A **title**\n- one `x`\n- two\n\n```\n# code\n\nmore\n```\n<options>\n <option>Yes</option>\n</options>\n```\nopen';
  const { text, ranges } = markdownPlainSegments(markdown);
  const blocks = ['A title', '• one x\n• two', '# code\n\nmore', 'Yes', 'open'];
  expect(ranges.map((range) => range && text.slice(range.start, range.end))).toEqual(blocks);
  expect(text).toBe(blocks.join('\n\n'));
});
