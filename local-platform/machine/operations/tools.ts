/** What interface in a conversation may call on the machine: tools of MCP servers, and methods of host plugins. */
import { readdirSync } from 'node:fs';
import { z } from 'zod';
import { readMail } from '../mailbox';
import { memoryMethods } from './memory';
import { type MachineParts, NO_PARAMS, type Operations, operation, sessionOperation } from './operation';

const argumentsSchema = z.record(z.string(), z.unknown()).default({});

export const toolOperations = ({ sessions, setup, clock, memory }: MachineParts): Operations => ({
  'list-mcp-servers': operation(NO_PARAMS, () => ({ success: true, servers: setup.mcpServers() })),

  'get-session-mcp-servers': sessionOperation(NO_PARAMS, (sessionId) => ({
    success: true,
    allServers: setup.mcpServers(),
    activeServerIds: setup.chosenServers(sessionId),
  })),

  'set-session-mcp-servers': sessionOperation(
    z.object({ serverIds: z.array(z.string()) }),
    (sessionId, { serverIds }) => {
      setup.chooseServers(sessionId, serverIds);
      return { success: true };
    },
  ),

  'call-mcp-tool': operation(
    z.object({ name: z.string(), arguments: argumentsSchema }),
    ({ name, arguments: { zone } }) => {
      if (name !== 'local_time') return { success: false, error: `there is no tool ${name}` };
      try {
        const format = new Intl.DateTimeFormat('en-GB', { timeStyle: 'short', timeZone: String(zone) });
        return { success: true, data: format.format(clock.now()) };
      } catch {
        return { success: false, error: `there is no time zone ${zone}` };
      }
    },
  ),

  'plugin-rpc': operation(
    z.object({
      pluginId: z.string(),
      method: z.string(),
      ownerSessionId: z.string().optional(),
      params: argumentsSchema,
    }),
    ({ pluginId, method, ownerSessionId = '', params }) => {
      const ofMemory = pluginId === 'norvo.memory' && memoryMethods(memory, clock.now).get(method);
      if (ofMemory) return { success: true, data: ofMemory(params, null) ?? null };
      switch (`${pluginId}.${method}`) {
        case 'workspace.files':
          return { success: true, data: readdirSync(sessions.view(ownerSessionId).metadata.path).sort() };
        case 'email.read-message':
          return readMail(params.id);
        default:
          return { success: false, error: `there is no ${pluginId}.${method}` };
      }
    },
  ),
});
