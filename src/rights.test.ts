/**
 * Keeps the rights of interfaces with the places that show them: anybody may have written a text, so only a few places say
 * that it has an author, and only one module calls a machine for it.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const RULES = {
  author: {
    pattern: /\bauthor(?:=|: )[{('"`\s]*(?:agent|tool)\b/,
    places: [
      'components/chat/live/StreamingText.tsx',
      'components/chat/message/AgentTextBlock.tsx',
      'components/tools/ToolView.tsx',
    ],
  },
  machine: {
    pattern: /\bmachineCall(?:McpTool|PluginRpc)\b|'call-mcp-tool'/,
    places: [
      'components/generativeUi/a2ui/sessionMachineCalls.ts',
      // Reads the mail that the user opens. No text has a say in this call.
      'sync/inbox/readEmailMessage.ts',
      'sync/ops/plugins.ts',
    ],
  },
};

test.each(Object.entries(RULES))('only the known places set or use: %s', (_, { pattern, places }) => {
  const found = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.[jt]sx?$/.test(file) && !/\.(test|fixture|d)\.tsx?$/.test(file))
    .filter((file) => pattern.test(readFileSync(join(__dirname, file), 'utf8')));
  expect(found.sort()).toEqual(places);
});

test.each([
  [RULES.author, '<MarkdownView author="agent" markdown={text} />'],
  [RULES.author, "<MarkdownView author={'agent'} markdown={text} />"],
  [RULES.author, "const actions = { author: 'tool', sessionId };"],
  [RULES.machine, 'await machineCallMcpTool(machineId, name);'],
])('%o finds %s', ({ pattern }, source) => {
  expect(source).toMatch(pattern);
});
