import { expect, test, vi } from 'vitest';
import { highlightCode, syntaxGrammars } from './highlightCode';

test('code is plain until the grammars are there, and then has runs that join to the code', async () => {
  vi.resetModules();
  const { highlightCode, syntaxGrammars } = await import('./highlightCode');
  const code = 'const a = ["x", 1]; // done\n';
  expect(highlightCode(code, 'ts')).toEqual([{ text: code, type: 'plain' }]);
  await syntaxGrammars.load();
  const runs = highlightCode(code, 'ts');
  expect(runs.map(({ text }) => text).join('')).toBe(code);
  expect(runs.map(({ type }) => type)).toEqual(
    expect.arrayContaining(['keyword', 'string', 'number', 'comment']),
  );
  expect(highlightCode('on: true', 'yml')).toContainEqual({ text: 'true', type: 'boolean' });
});

test.each([
  ['no language', 'a = 1', undefined],
  ['an unknown one', 'a = 1', 'constructor'],
  ['a text that is too long', 'a = 1\n'.repeat(11_000), 'python'],
  ['more runs than can be drawn', '1,'.repeat(6000), 'json'],
])('%s leaves one plain run', async (_, text, language) => {
  await syntaxGrammars.load();
  expect(highlightCode(text, language)).toEqual([{ text, type: 'plain' }]);
});
