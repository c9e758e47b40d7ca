import { expect, test } from 'vitest';
import { permissionRule } from './permissionAnswers';

test.each([
  ['Bash', { command: ' ls -la' }, 'Bash( ls -la)'],
  ['Bash', { command: ['transfer', '--amount', 9000] }, 'Bash(["transfer","--amount",9000])'],
  ['Bash', { command: [9000] }, 'Bash([9000])'],
  ['Bash', { cmd: 'ls' }, 'Bash(ls)'],
  ['Bash', {}, 'Bash'],
  ['Grep', { command: 'ls' }, 'Grep'],
])('%s with %j runs again under the rule %s', (tool, input, rule) => {
  expect(permissionRule(tool, input)).toBe(rule);
});
