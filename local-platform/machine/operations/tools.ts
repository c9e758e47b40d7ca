/** What interface in a conversation may call on the machine: tools of MCP servers, and methods of host plugins. */
import { readdirSync } from 'node:fs';
import { z } from 'zod';
import { readMail } from '../mailbox';
import { type MachineParts, NO_PARAMS, type Operations, operation, sessionOperation } from './operation';

const argumentsSchema = z.record(z.string(), z.unknown()).default({});

const MCP_SERVERS = [
  {
    id: 'clock',
    name: 'World clock',
    enabled: true,
    toolNamePrefix: 'clock_',
    status: 'connected',
    toolCount: 1,
    transport: 'stdio',
  },
  {
    id: 'weather',
    name: 'Weather station',
    enabled: false,
    toolNamePrefix: 'weather_',
    status: 'error',
    scope: 'workspace',
    toolCount: 4,
    transport: 'streamable_http',
  },
];

const chosenServersKey = (sessionId: string) => `machine/mcp-servers/${sessionId}`;

export const toolOperations = ({ sessions, clock, store }: MachineParts): Operations => ({
  'list-mcp-servers': operation(NO_PARAMS, () => ({ success: true, servers: MCP_SERVERS })),

  /** A conversation for which nobody chose uses those that are enabled. */
  'get-session-mcp-servers': sessionOperation(NO_PARAMS, (sessionId) => ({
    success: true,
    allServers: MCP_SERVERS,
    activeServerIds:
      store.get<string[]>(chosenServersKey(sessionId)) ??
      MCP_SERVERS.filter(({ enabled }) => enabled).map(({ toolNamePrefix }) => toolNamePrefix),
  })),

  'set-session-mcp-servers': sessionOperation(
    z.object({ serverIds: z.array(z.string()) }),
    (sessionId, { serverIds }) => {
      store.set(chosenServersKey(sessionId), serverIds);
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
