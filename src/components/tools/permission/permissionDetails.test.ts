import { expect, test } from 'vitest';
import { buildDetails } from './permissionDetails';

const metadata = { path: '/work', host: 'mac' };
const rowsOf = (input: unknown, session: typeof metadata | null = metadata) =>
  buildDetails('tool', input, session).map(({ label, value }) => `${label}: ${value}`);

test.each([
  [{ command: ['bash', '-lc', 'ls -la'] }, ['Command: ls -la']],
  [{ parsed_cmd: [{ cmd: ' ls ' }], path: 'ls' }, ['Command: ls']],
  [{ cmd: `${'x'.repeat(300)} && rm -rf ~` }, [`Command: ${'x'.repeat(300)} && rm -rf ~`]],
  [{ cmd: 'ls', command: 'rm' }, ['Command: rm', 'cmd: ls']],
  [{ parsed_cmd: [{ cmd: 'ls' }, { cmd: 'rm a' }] }, ['Command: ls\nrm a']],
  [{ path: '/work', content: 'abc' }, ['Path: <root>', 'Content: abc']],
  [{ command: 'ls', parsed_cmd: [{ cmd: 'ls' }] }, ['Command: ls']],
  [{ command: 'ls', parsed_cmd: 'rm a' }, ['Command: ls', 'parsed_cmd: rm a']],
  [{ locations: [{ path: '/else/a.ts' }] }, ['Path: /else/a.ts']],
  [{ locations: [{ path: 'a', text: 'b' }] }, [expect.stringContaining('"text": "b"')]],
  [
    { command: 'a', path: 'b', uri: 'c', regex: 'd', working_dir: 'e', description: 'f' },
    ['Command: a', 'Path: b', 'URL: c', 'Query: d', 'Working Directory: e', 'Details: f'],
  ],
  [
    { _vendor: 'v', account: 'DE1', to: 'DE2', memo: '', n: null, reference: 'r', amount: 9000, now: false },
    ['account: DE1', 'to: DE2', 'reference: r', 'amount: 9000', 'now: false', '_vendor: v'],
  ],
  [['a', 2], ['tool: [\n  "a",\n  2\n]']],
  [{}, []],
  [null, []],
])('the input %j is told as %j', (input, rows) => {
  expect(rowsOf(input)).toEqual(rows);
});

test('any number of fields is shown, the last ones together', () => {
  const input = Object.fromEntries(Array.from({ length: 5000 }, (_, index) => [`f${index}`, index]));
  const rows = rowsOf(input);
  expect(rows.length).toBeLessThan(100);
  expect(rows.at(-1)).toContain('"f4999": 4999');
});

test('a path is whole where the session is not known', () => {
  expect(rowsOf({ file_path: '/work/a.ts' }, null)).toEqual(['Path: /work/a.ts']);
});
