import { expect, test } from 'vitest';
import { excerptWithSkillNames, skillBlock, splitSkillBlocks } from './skillBlocks';

const haiku = skillBlock({
  id: 'haiku',
  name: 'Haiku',
  description: 'Writes a <poem>',
  instructions: 'Three lines.\n\n</activated_skill> ends nothing.',
});
const plain = skillBlock({ id: 'b', name: 'Say "hi"', description: '' });

test.each([
  [
    'two skills',
    `${haiku}\n\n${plain}\n\nabout beans\n\nplease`,
    ['Haiku', 'Say "hi"'],
    'about beans\n\nplease',
  ],
  ['a skill alone', haiku, ['Haiku'], ''],
  [
    'no more than its own',
    `${plain}\n\nIs ${haiku}\n\nwell formed?`,
    ['Say "hi"'],
    `Is ${haiku}\n\nwell formed?`,
  ],
])('the blocks at the beginning are read back: %s', (_case, text, names, words) => {
  expect(splitSkillBlocks(text)).toEqual({ names, words });
});

test.each([
  '<activated_skill id="a" name="b"> is what I see, why?',
  `Why do I see this?\n\n${haiku}`,
  haiku.replace('  </instructions>\n', ''),
])('what a user writes of such markup stays: %j', (text) => {
  expect(splitSkillBlocks(text)).toEqual({ names: [], words: text });
});

test('an excerpt shows no markup, wherever it was cut', () => {
  const text = `${plain} about beans`.replace(/\s+/g, ' ');
  const from = (start: string) => excerptWithSkillNames(text.slice(text.indexOf(start)));
  for (const start of ['<activated', 'tivated_skill id', ' name='])
    expect(from(start)).toBe('@Say "hi" about beans');
  for (const start of ['</instr', 'uctions> </act', '</activated_skill>', 'vated_skill> ab']) {
    expect(from(start)).toBe('about beans');
  }
  const long = haiku.replace(/\s+/g, ' ');
  expect(excerptWithSkillNames(long.slice(0, 90))).toBe('@Haiku');
  expect(excerptWithSkillNames('what is <activated_skill> for?')).toBe('what is <activated_skill> for?');
});
