import { expect, it } from 'vitest';
import { chooseShow } from './agent';
import { commandIn } from './shows/command';

it.each([
  ['What can you do?', ''],
  ['Help me', 'help'],
  ['please make a plan and edit it', 'make a plan'],
  ['run git log', 'run git log --oneline'],
  ['I went for a run', ''],
  ['explain the planning', ''],
])('takes “%s” for “%s”', (text, example) => {
  expect(chooseShow(text).example).toBe(example);
});

it.each([
  ['run ls -la', 'ls -la'],
  ['Run: `ls`', 'ls'],
  ['run\n```sh\nls\npwd\n```', 'ls\npwd'],
  ['run', ''],
])('reads the command of %j', (words, command) => {
  expect(commandIn(words)).toBe(command);
});
