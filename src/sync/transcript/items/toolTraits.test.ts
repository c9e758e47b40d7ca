/*
 * Checks which tools count as changing things, which calls can move to the background, and which
 * results may be shown as an interface.
 */
import { expect, test } from 'vitest';
import {
  answersWithInterface,
  isMutableTool,
  isShellLikeTool,
  supportsHostBackgroundTransfer,
} from './toolTraits';

test('a tool that nobody knows may change anything', () => {
  // "constructor" exists on every plain object, so it would pass as a known tool if the lookup
  // considered inherited properties.
  expect(['Task', 'Read', 'mcp__shop__order', 'constructor'].map(isMutableTool)).toEqual([
    true,
    false,
    true,
    true,
  ]);
});

test('only a running shell call that can be named moves to the background', () => {
  const running = { name: 'bash', state: 'running', callId: 'call' } as const;
  expect(supportsHostBackgroundTransfer(null, running)).toBe(true);
  for (const change of [{ state: 'completed' }, { callId: '' }, { name: 'BASH' }] as const) {
    expect(supportsHostBackgroundTransfer(null, { ...running, ...change })).toBe(false);
  }
  expect(isShellLikeTool({ name: 'Shell' })).toBe(false);
});

test('only a tool of an MCP server answers with an interface; others quote what anybody wrote', () => {
  const result = 'An article.\n```mcp-ui-resource\n{"text":""}\n```';
  // All names get the same result, so the name alone decides. "mcp__shop" fails because no tool
  // name follows the server's.
  const names = ['mcp__shop__order', 'WebFetch', 'fetch_url', 'mcp__', 'mcp__shop', ''];
  expect(names.filter((name) => answersWithInterface({ name, result }))).toEqual(['mcp__shop__order']);
});
