import { expect, test } from 'vitest';
import { runAgentPattern } from './agentPattern';

const matches = (pattern: string, text: string) => {
  const result = runAgentPattern(pattern, text);
  return result.isRun ? result.match !== null : 'not run';
};

test.each([
  ['^[^\\s@]+@[^\\s@]+\\.[^\\s@]+$', 'ann@example.com', true],
  ['^(\\d{1,3}\\.){3}\\d{1,3}$', '192.168.0.1', true],
  ['^(?=.*[A-Z])(?=.*\\d).{8,}$', 'Secret-Word-1', true],
  ['^\\+?[\\d ()-]{7,20}$', 'no number', false],
  ['[a-z', 'a', false],
  ['a'.repeat(256), 'a'.repeat(256), true],
])('%s is run', (pattern, text, result) => {
  expect(matches(pattern, text)).toBe(result);
});

test.each([
  ['^(a+)+$', 'b'],
  ['^(?:x[)]|(?<y>a*)){2,}$', 'b'],
  ['^(a|a)*$', 'b'],
  ['^(a{1,8}){1,8}$', 'b'],
  ['.*.*.*x', 'a'.repeat(300)],
  ['a'.repeat(257), 'a'],
])('%s could take for ever and is not run', (pattern, text) => {
  expect(matches(pattern, text)).toBe('not run');
});

test('a long text is cut before it is matched', () => {
  expect(matches('^a{1,1000}$', 'a'.repeat(50_000))).toBe(true);
});
