/*
 * Checks that `trimIdent` removes the blank lines around a text and only the indentation its lines
 * share, and that the finished prompt starts its tags at the margin.
 */
import { expect, test } from 'vitest';
import { systemPrompt, trimIdent } from './systemPrompt';

test.each([
  ['\n    a\n      b\n', 'a\n  b'],
  [' \n  a\n\n    b\n  \n', 'a\n\n  b'],
  ['a\n  b', 'a\n  b'],
  ['\n  \n', ''],
])('%j without its indentation is %j', (text, trimmed) => {
  expect(trimIdent(text)).toBe(trimmed);
});

test('agents see the tags of the options at the beginning of their lines', () => {
  expect(systemPrompt).toMatch(/^# Options\n/);
  expect(systemPrompt).toContain('\n<options>\n<option>Option 1</option>\n');
});
