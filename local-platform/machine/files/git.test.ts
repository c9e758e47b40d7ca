/*
 * Checks that the parser accepts only known reading commands and that git does not look for a
 * repository above the machine's home. The last test runs the real git in a temporary folder.
 */
import { mkdirSync, mkdtempSync, realpathSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { git, parseReadingCommand } from './git';

it('reads quoted paths as a shell does', () => {
  // The shell joins 'it', an escaped quote and 's a && b.md' into one word, so the && inside the
  // quotes must not split the command.
  const command = "git diff --no-ext-diff -- 'it'\\''s a && b.md'";
  expect(parseReadingCommand(command)).toEqual([
    { kind: 'git', args: ['diff', '--no-ext-diff', '--', "it's a && b.md"] },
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

it("ignores a repository that contains the machine's home", async () => {
  const checkout = realpathSync(mkdtempSync(join(tmpdir(), 'checkout-')));
  onTestFinished(() => rmSync(checkout, { recursive: true, maxRetries: 10 }));
  const home = join(checkout, 'home');
  mkdirSync(join(home, 'notes'), { recursive: true });
  // The repository lies one level above home, so without the limit on the upward search both
  // status calls below would find it.
  expect((await git(['init'], checkout, checkout)).exitCode).toBe(0);

  for (const cwd of [home, join(home, 'notes')])
    expect((await git(['status'], cwd, home)).stderr).toContain('not a git repository');
});
