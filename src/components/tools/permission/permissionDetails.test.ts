import { expect, test } from 'vitest';
import { buildDetails } from './permissionDetails';

const metadata = { path: '/work', host: 'mac' };
const rowsOf = (input: unknown, session: typeof metadata | null = metadata) =>
  buildDetails('tool', input, session).map(({ label, value }) => `${label}: ${value}`);

test.each([
  [{ command: ['bash', '-lc', 'ls -la'] }, ['Command: ls -la']],
  [{ parsed_cmd: [{ cmd: ' ls ' }], path: 'ls' }, ['Command: ls']],
  [{ file_path: '/work/a.ts', edits: [{}, {}] }, ['Path: a.ts', 'Edits: 2']],
  [{ path: '/work', content: 'abc' }, ['Path: <root>', 'Content: 3 characters']],
  [{ locations: [{ path: '/else/a.ts' }] }, ['Path: /else/a.ts']],
  [
    { command: 'a', path: 'b', uri: 'c', regex: 'd', working_dir: 'e', description: 'f' },
    ['Command: a', 'Path: b', 'URL: c', 'Query: d', 'Working Directory: e'],
  ],
  [{ description: 'x'.repeat(200) }, [`Details: ${'x'.repeat(179)}...`]],
  [{ _vendor: 'v', a: 1, b: '', n: null, d: true, e: 'x' }, ['tool: a: 1 · d: true']],
  [{ a: { b: 'x'.repeat(100) } }, [`tool: a: {"b":"${'x'.repeat(73)}...`]],
  [['a', 2], ['tool: ["a",2]']],
  [{}, []],
  [null, []],
])('the input %j is told as %j', (input, rows) => {
  expect(rowsOf(input)).toEqual(rows);
});

test('a path is whole where the session is not known', () => {
  expect(rowsOf({ file_path: '/work/a.ts' }, null)).toEqual(['Path: /work/a.ts']);
});
