/** What interface in a conversation may call on the machine: tools of MCP servers, and methods of host plugins. */
import { readdirSync } from 'node:fs';
import { z } from 'zod';
import { type MachineParts, type Operations, operation } from './operation';

const argumentsSchema = z.record(z.string(), z.unknown()).default({});

export const toolOperations = ({ sessions, clock }: MachineParts): Operations => ({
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
    z.object({ pluginId: z.string(), method: z.string(), ownerSessionId: z.string().optional() }),
    ({ pluginId, method, ownerSessionId = '' }) => {
      if (`${pluginId}.${method}` !== 'workspace.files') {
        return { success: false, error: `there is no ${pluginId}.${method}` };
      }
      return { success: true, data: readdirSync(sessions.view(ownerSessionId).metadata.path).sort() };
    },
  ),
});
