/*
 * Checks how a tool call's name and input become a kind with a short detail, and how the texts for
 * such details are cleaned and cut. The first table runs describeToolStep from end to end, which
 * also exercises the helpers that pick file names, hosts and shell commands. The later tests call
 * the text helpers and the comparison directly, for their edge cases.
 */
import { expect, test } from 'vitest';
import { describeToolStep, sameToolStep } from './toolStep';
import { cleanHumanStepTitle, truncateStepText } from './toolStepText';

/**
 * 51 ASCII characters, so 25.5 wide. With " twice" it has 57 and is 28.5 wide, just over the limit
 * of 28.
 */
const LONG = 'Look through every single file of the whole project';
const run = (command: string) => ({ command });

// The third column is the kind and the detail, with "-" for a null detail. "FOO=1 make" has none
// because a piece that starts with an assignment is skipped whole, and "a|b" has none because it
// reads as a pattern.
test.each([
  ['  ', {}, null],
  ['Read', { file_path: '/home/ada/notes.md' }, 'read notes.md'],
  ['Read', { locations: [{ path: 'C:\\src\\lib\\' }] }, 'read lib'],
  ['NotebookEdit', { notebook_path: 'a.ipynb' }, 'read a.ipynb'],
  ['Write', { path: 'a/b.ts' }, 'write b.ts'],
  ['apply_patch', null, 'edit -'],
  ['Bash', run('cd src && make build'), 'run make build'],
  ['Bash', run('git -C repo status'), 'run git'],
  ['Bash', run('FOO=1 make'), 'run -'],
  ['Bash', run('/usr/bin/git status | head'), 'run git status'],
  ['Bash', run('"$HOME/x" now'), 'run -'],
  ['exec_command', { cmd: 'npm test' }, 'run npm test'],
  ['Grep', { pattern: 'a|b' }, 'search -'],
  ['Grep', { pattern: 'needle' }, 'search needle'],
  ['memory_search', { query: 'birthday' }, 'memory birthday'],
  ['WebFetch', { url: 'https://www.example.com/a?b' }, 'open example.com'],
  ['WebFetch', { url: 'file:///etc/passwd' }, 'open -'],
  ['browser', { command: 'Open', args: { url: 'http://docs.test/x' } }, 'open docs.test'],
  ['browser', { command: 'screenshot', title: 'Own', args: { pageTitle: 'Page' } }, 'view Own'],
  ['browser', { args: 'click' }, 'operate -'],
  ['update_plan', { plan: [{ step: 'A' }, { step: '**B** it', status: 'In_Progress' }] }, 'plan B it'],
  ['TodoWrite', { todos: [{ content: 'A', status: 'completed' }] }, 'plan -'],
  ['dispatch_task', { tasks: [{ label: 'Sort the mail' }] }, 'delegate Sort the mail'],
  ['Anything', { description: '## Fix the parser. Then run the tests' }, 'intent Fix the parser'],
  ['browser', { args: { action: { reason: 'Log in' } } }, 'intent Log in'],
  ['Bash', { ...run('make'), instruction: 'Build it' }, 'run make'],
  ['Bash', { instruction: 'Build it' }, 'intent Build it'],
  ['Bash', { instruction: `${LONG} twice` }, 'run -'],
  ['mystery', { instruction: `${LONG} and tell` }, `intent ${LONG} and…`],
  ['mystery', 'raw text', 'other -'],
])('a call of "%s" with %j is described as %s', (name, input, expected) => {
  const step = describeToolStep({ name, input });
  // A null step stays null here instead of becoming a string, which the row with the blank name
  // relies on.
  expect(step && `${step.kind} ${step.detail ?? '-'}`).toBe(expected);
});

test('wide characters count twice as much as ASCII ones', () => {
  expect(truncateStepText('a'.repeat(56), 28)).toBe('a'.repeat(56));
  expect(truncateStepText('a'.repeat(57), 28)).toBe(`${'a'.repeat(56)}…`);
  expect(truncateStepText('界'.repeat(30), 28)).toBe(`${'界'.repeat(28)}…`);
  // On one line this is "a b cd". "a b " is exactly 2 wide, so "c" no longer fits, and the space
  // before the ellipsis is trimmed.
  expect(truncateStepText(' a \n b cd', 2)).toBe('a b…');
});

// A line that consists of a path is passed over for the next one, but "! Oh" gives null at once,
// since its first sentence ends before it begins.
test.each([
  ['\n> 1. Read [the notes](https://x.test/a_(b)) first; then go', 'Read the notes first'],
  ['2、 整理文件。然后', '整理文件'],
  ['Update `config` (see "/etc/app.conf") in ~/work, please:', 'Update config in please'],
  ['/tmp/only/a/path\nSecond line', 'Second line'],
  ['Version 1.5 is out. Good', 'Version 1.5 is out'],
  ['either / or', 'either / or'],
  ['! Oh', null],
  [undefined, null],
])('the title in %j is %j', (text, title) => {
  expect(cleanHumanStepTitle(text)).toBe(title);
});

test('steps are the same by kind and detail, and a missing one is not an unknown one', () => {
  const read = { kind: 'read', detail: null } as const;
  expect(sameToolStep(read, { ...read })).toBe(true);
  expect(sameToolStep(read, { kind: 'find', detail: null })).toBe(false);
  expect([sameToolStep(null, null), sameToolStep(null, undefined), sameToolStep(read, null)]).toEqual([
    true,
    false,
    false,
  ]);
});
