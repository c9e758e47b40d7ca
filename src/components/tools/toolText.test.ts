import { expect, test } from 'vitest';
import { extractMcpUiResourceBlocks, formatMCPTitle, stringifyToolCommand, toolValueText } from './toolText';

test.each([
  [' ls -la ', 'ls -la'],
  [['bash', '-lc', ' ls "$HOME" '], 'ls "$HOME"'],
  [['bash', '-c'], 'bash -c'],
  [['python', '-c', 'print()'], 'python -c print()'],
  [['transfer', '--amount', 9000], '["transfer","--amount",9000]'],
  [['bash', '-c', 'ls "$@"', 'a'], '["bash","-c","ls \\"$@\\"","a"]'],
  [['rm', 'a b'], '["rm","a b"]'],
  [['echo', ';', 'rm'], '["echo",";","rm"]'],
  [['ls', ''], '["ls",""]'],
  [[], null],
  [{ command: 'ls' }, null],
])('the command %j reads %j', (command, line) => {
  expect(stringifyToolCommand(command)).toBe(line);
});

test.each([
  ['mcp__file_store__read_text', 'MCP: File Store Read Text'],
  ['mcp__a__b__c', 'MCP: A B C'],
  ['mcp__SEARCH', 'MCP: Search'],
])('%s is called %s', (name, title) => {
  expect(formatMCPTitle(name)).toBe(title);
});

test('the resources in a result are found in order, and only whole ones', () => {
  const fence = (body: string) => `\`\`\`mcp-ui-resource  \n${body}\n\`\`\``;
  const result = ['Open:', fence('{"a":1}'), fence(' '), fence('{"b":2}'), '```mcp-ui-resource\n{"c"'].join(
    '\n',
  );
  expect(extractMcpUiResourceBlocks(result)).toEqual(['{"a":1}', '{"b":2}']);
  expect(extractMcpUiResourceBlocks({ text: result })).toEqual([]);
});

test('a value reads as its JSON does', () => {
  const value = { a: [1, [], {}, 'x "y"\n'], left: undefined, b: { c: null, __proto: true }, d: -0.5 };
  expect(toolValueText(value)).toBe(JSON.stringify(value, null, 2));
  expect(toolValueText('as it is')).toBe('as it is');
});

test('a value of any depth or size is cut', () => {
  const deep = JSON.parse('['.repeat(100_000) + ']'.repeat(100_000));
  const wide = { text: '"'.repeat(5_000_000), list: Array.from({ length: 1_000_000 }, (_, index) => index) };
  for (const value of [deep, wide, wide.list]) {
    const text = toolValueText(value);
    expect(text.length).toBeLessThan(5_000_002);
    expect(text.endsWith('…')).toBe(true);
  }
});
