/** Turns the inputs and results of tools, which may be anything, into text. */
import { jsonStart } from '@/utils/json';

const SHELLS: ReadonlySet<string> = new Set(['bash', '/bin/bash', 'sh', '/bin/sh', 'zsh', '/bin/zsh']);
const RUN_OPTIONS: ReadonlySet<string> = new Set(['-c', '-lc']);

/** A word that a shell would read as it is. */
const PLAIN_WORD = /^[^\s'"`\\$;&|<>*?~#]+$/;

/**
 * The command line of a shell tool: a text, or a list of arguments. Arguments that would read otherwise when joined show
 * as JSON.
 */
export function stringifyToolCommand(command: unknown): string | null {
  if (typeof command === 'string') return command.trim() || null;
  if (!Array.isArray(command) || command.length === 0) return null;
  const [shell, option, script] = command;
  const isScript = command.length === 3 && SHELLS.has(shell) && RUN_OPTIONS.has(option);
  if (isScript && typeof script === 'string' && script.trim()) return script.trim();
  const isPlain = command.every((word) => typeof word === 'string' && PLAIN_WORD.test(word));
  return isPlain ? command.join(' ') : toolValueText(command, '');
}

/** `mcp__file_store__read_text` gives "MCP: File Store Read Text". */
export function formatMCPTitle(name: string): string {
  const words = name
    .replace(/^mcp__/, '')
    .split('_')
    .filter(Boolean)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase());
  return `MCP: ${words.join(' ')}`;
}

const RESOURCE_FENCE = '```mcp-ui-resource';

/** The user interfaces that an MCP server has put into its answer, one text for each fenced block. */
export function extractMcpUiResourceBlocks(result: unknown): string[] {
  const blocks: string[] = [];
  if (typeof result !== 'string') return blocks;
  for (let end = 0; ; ) {
    const fence = result.indexOf(RESOURCE_FENCE, end);
    if (fence < 0) return blocks;
    const opened = fence + RESOURCE_FENCE.length;
    end = opened;
    const start = result.indexOf('\n', opened);
    if (start < 0) return blocks;
    if (result.slice(opened, start).trim()) continue;
    const close = result.indexOf('\n```', start);
    if (close < 0) return blocks;
    const block = result.slice(start, close).trim();
    if (block) blocks.push(block);
    end = close + '\n```'.length;
  }
}

/** False for what is absent, null or an empty text. */
export function hasToolValue(value: unknown): boolean {
  return value !== undefined && value !== null && value !== '';
}

/** More than any tool returns. Only the indentation of a value that nests thousands of times takes as much. */
const VALUE_MAX_CHARS = 5_000_000;

/** Returns a text as it is, and anything else as JSON. */
export function toolValueText(value: unknown, indent = '  '): string {
  if (typeof value === 'string') return value;
  const json = jsonStart(value, VALUE_MAX_CHARS, indent);
  return json.length > VALUE_MAX_CHARS ? `${json.slice(0, VALUE_MAX_CHARS)}…` : json;
}
