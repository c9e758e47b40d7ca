import { expect, test } from 'vitest';
import { EMPTY_MCP_FIELDS, mcpServerConfig, mcpServerId } from './mcpServerForm';

test('a server uses only the fields of its own transport', () => {
  const fields = {
    ...EMPTY_MCP_FIELDS,
    name: ' My Server! ',
    command: ' npx ',
    args: '\t-y  server\n/tmp ',
    env: 'A=b=c\n=x\nplain\n\n A = d=e \r\nEMPTY=\n__proto__=kept',
    url: ' https://a.example/mcp ',
    headers: 'Authorization=Bearer x==',
  };
  const server = { id: 'my-server', name: 'My Server!', enabled: true, protocol: 'legacy' };
  expect(mcpServerConfig(fields)).toEqual({
    ...server,
    transport: {
      type: 'stdio',
      command: 'npx',
      args: ['-y', 'server', '/tmp'],
      env: Object.fromEntries([
        ['A', 'd=e'],
        ['EMPTY', ''],
        ['__proto__', 'kept'],
      ]),
    },
  });
  expect(mcpServerConfig({ ...fields, transport: 'streamable_http' })).toEqual({
    ...server,
    transport: {
      type: 'streamable_http',
      url: 'https://a.example/mcp',
      headers: { Authorization: 'Bearer x==' },
    },
  });
});

test.each([
  ['--Files & more_1--', 'files-more_1'],
  ['Notes (work)', 'notes-work'],
  ['天气', 'server'],
])('the server "%s" gets the id "%s"', (name, id) => {
  expect(mcpServerId(name)).toBe(id);
});
