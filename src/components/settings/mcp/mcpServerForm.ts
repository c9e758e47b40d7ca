/**
 * The form for adding an MCP server, and the record that is sent to the machine. It may contain secrets, so
 * keep it in memory.
 */
import type { NewMcpServer } from '@/sync/ops/mcpServers';

export type McpServerFields = {
  transport: NewMcpServer['transport']['type'];
  protocol: 'legacy' | 'auto_2026_07_28';
  name: string;
  command: string;
  args: string;
  env: string;
  url: string;
  headers: string;
};

export const EMPTY_MCP_FIELDS: McpServerFields = {
  transport: 'stdio',
  protocol: 'legacy',
  name: '',
  command: '',
  args: '',
  env: '',
  url: '',
  headers: '',
};

/** Uses only the fields of the chosen transport. */
export function mcpServerConfig(fields: McpServerFields): NewMcpServer {
  const { transport, protocol, name, command, args, env, url, headers } = fields;
  return {
    id: mcpServerId(name),
    name: name.trim(),
    enabled: true,
    protocol,
    transport:
      transport === 'stdio'
        ? {
            type: 'stdio',
            command: command.trim(),
            args: args.split(/\s+/).filter(Boolean),
            env: parseKeyValuePairs(env),
          }
        : { type: 'streamable_http', url: url.trim(), headers: parseKeyValuePairs(headers) },
  };
}

export function mcpServerId(name: string): string {
  const id = name
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9_-]+/g, '-')
    .replace(/^-+|-+$/g, '');
  return id || 'server';
}

/** Expects one "KEY=value" a line, and skips all other lines. */
export function parseKeyValuePairs(text: string): Record<string, string> {
  const pairs = text.split('\n').flatMap((line) => {
    const [, key, value] = /^([^=]+)=(.*)$/.exec(line.trim()) ?? [];
    return key === undefined || value === undefined ? [] : [[key.trim(), value.trim()] as const];
  });
  return Object.fromEntries(pairs);
}
