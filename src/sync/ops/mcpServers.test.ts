import { expect, test, vi } from 'vitest';
import { z } from 'zod';
import { apiSocket } from '../apiSocket';
import { sessionChangeMCPServers, sessionGetMCPServers } from './mcpServers';

const OWN = { id: 'own', name: 'Own', enabled: false, toolNamePrefix: 'own_' };
const MACHINES = [
  { id: 'a', name: 'A', enabled: true, toolNamePrefix: 'a_' },
  { id: 'b', name: 'B', enabled: false, toolNamePrefix: 'b_' },
];
const offline = new Error('offline');

test.each([
  ['its own', { allServers: [OWN], activeServerIds: ['own_'] }, MACHINES, [OWN], ['own_'], true],
  ["the machine's, with the choice it made", { activeServerIds: ['b_'] }, MACHINES, MACHINES, ['b_'], true],
  ["the machine's enabled ones when it can't be asked", offline, MACHINES, MACHINES, ['a_'], false],
])('a session has %s', async (_which, reported, listed, allServers, activeServerIds, isOwnChoice) => {
  const answer = async (value: unknown) => {
    if (value instanceof Error) throw value;
    return value;
  };
  vi.spyOn(apiSocket, 'sessionRPC').mockImplementation(() => answer(reported));
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(() => answer(listed));
  expect(await sessionGetMCPServers('s', 'm')).toEqual({ allServers, activeServerIds, isOwnChoice });
});

test('a choice leaves what another device has chosen since, and follows the one before it', async () => {
  let active = ['a_', 'c_'];
  vi.spyOn(apiSocket, 'sessionRPC').mockImplementation(async (_session, method, params) => {
    if (method === 'set-session-mcp-servers') active = z.array(z.string()).parse(params?.serverIds);
    return { success: true, activeServerIds: active };
  });
  const first = sessionChangeMCPServers('s', ['a_'], ['a_', 'b_']);
  const second = sessionChangeMCPServers('s', ['d_'], ['a_']);
  expect([await first, await second]).toMatchObject([
    { activeServerIds: ['a_', 'c_'] },
    { activeServerIds: ['d_', 'c_'] },
  ]);
});
