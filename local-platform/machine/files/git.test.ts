import { expect, it } from 'vitest';
import { parseReadingCommand } from './git';

it('reads the quotes of a path as a shell does', () => {
  const command = "git diff --no-ext-diff -- 'it'\\''s a file.md'";
  expect(parseReadingCommand(command)).toEqual([
    { kind: 'git', args: ['diff', '--no-ext-diff', '--', "it's a file.md"] },
  ]);
});

it.each([
  'rm -rf .',
  'git status; rm x',
  'git diff --output=x',
  'git diff --no-index a b',
  'git commit',
  'git status && $(rm x)',
])('does not take %s for a command that reads', (command) => {
  expect(parseReadingCommand(command)).toBeNull();
});
