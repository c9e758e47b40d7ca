/**
 * The calls that an interface in a conversation may make on the machine: tools of MCP servers, and methods of host
 * plugins.
 */
import { randomUUID } from 'node:crypto';
import { readdirSync } from 'node:fs';
import { z } from 'zod';
import type { McpServer } from '../agentSetup';
import { readMail } from '../mailbox';
import { SIGN_IN_VENDOR } from '../subscriptions';
import { agentRecord } from '../transcript/rows';
import { memoryMethods } from './memory';
import { type MachineParts, NO_PARAMS, type Operations, operation, sessionOperation } from './operation';
import { createHostMethods } from './vault';

/**
 * Left-out arguments become an empty object, so handlers can destructure or spread them without a
 * check.
 */
const argumentsSchema = z.record(z.string(), z.unknown()).default({});

/** The result with which a plugin's method adds a message to the conversation that called it. */
const speechSchema = z.object({ session_id: z.string(), data: z.object({ say: z.string() }) });

/**
 * The type of the transport decides which field is required: a command for stdio, a url for
 * streamable_http. Empty strings pass this schema. The handler turns down an empty id, and connect
 * keeps a server with an unusable command or url but gives it the status error.
 */
const newServerSchema = z.object({
  id: z.string(),
  name: z.string(),
  enabled: z.boolean(),
  protocol: z.enum(['legacy', 'auto_2026_07_28']),
  transport: z.discriminatedUnion('type', [
    z.object({ type: z.literal('stdio'), command: z.string() }),
    z.object({ type: z.literal('streamable_http'), url: z.string() }),
  ]),
});
const ofServer = z.object({ serverId: z.string() });

/** No server is really started or called, so its secrets aren't stored. */
function connect({ id, name, enabled, transport }: z.output<typeof newServerSchema>): McpServer {
  const isStdio = transport.type === 'stdio';
  // The command or url moves from the nested transport to the top level of the server, where
  // transport itself is just the type.
  const place = isStdio ? { command: transport.command } : { url: transport.url };
  // A stdio server needs a command that isn't empty, and the other kind needs an absolute URL. The
  // text “garden” has no scheme, so canParse returns false and the server gets the status error
  // with no tools.
  const isUsable = isStdio ? transport.command !== '' : URL.canParse(transport.url);
  const error = isStdio ? 'There is no command to start it with.' : `“${transport.url}” is no address.`;
  return {
    id,
    name,
    enabled,
    toolNamePrefix: `${id}_`,
    transport: transport.type,
    ...place,
    ...(isUsable ? { status: 'connected', toolCount: 3 } : { status: 'error', toolCount: 0, error }),
  };
}

export const toolOperations = ({
  sessions,
  setup,
  clock,
  memory,
  vault,
  trust,
  plugins,
  subscriptions,
}: MachineParts): Operations => {
  // Created once for all calls, because the challenge that platform.secureInput.begin issues has
  // to be known to the later platform.secureInput.submit. A new set of host methods for each call
  // would lose it.
  const hostMethod = createHostMethods({ vault, trust });
  return {
    'list-mcp-servers': operation(NO_PARAMS, () => ({ success: true, servers: setup.mcpServers() })),

    'add-mcp-server': operation(newServerSchema, (server) => {
      if (!server.id) return { success: false, error: 'The name needs a letter from a to z or a digit.' };
      setup.addMcpServer(connect(server));
      return { success: true };
    }),

    'toggle-mcp-server': operation(ofServer.extend({ enabled: z.boolean() }), ({ serverId, enabled }) => ({
      success: setup.switchMcpServer(serverId, enabled),
    })),

    'remove-mcp-server': operation(ofServer, ({ serverId }) => ({
      success: setup.removeMcpServer(serverId),
    })),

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
        // An unknown tool is an ordinary answer with success false, not an exception.
        if (name !== 'local_time') return { success: false, error: `there is no tool ${name}` };
        try {
          // The constructor throws a RangeError for an unknown time zone, which the catch turns
          // into an answer. String() matters when the zone is missing: the text “undefined” is no
          // zone and fails too, while the value undefined would select the computer's own zone.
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
      async ({ pluginId, method, ownerSessionId = '', params }, isOwner) => {
        // Host methods are looked up first, so they win over a plugin's method of the same name. A
        // method that returns nothing, such as describe of the vault, gives null, so that data is
        // still present in the answer.
        const ofHost = hostMethod(pluginId, method);
        if (ofHost) return { success: true, data: (await ofHost(params, isOwner)) ?? null };
        const ofMemory = pluginId === 'norvo.memory' && memoryMethods(memory, clock.now).get(method);
        if (ofMemory) return { success: true, data: ofMemory(params, null, isOwner) ?? null };
        // This comes after the host methods, so sealed input still works for this plugin while it
        // is switched off. Its other methods, including the two sign-in steps below, are refused.
        if (pluginId === SIGN_IN_VENDOR && !plugins.find(pluginId).enabled) {
          return { success: false, error: `${pluginId} is switched off` };
        }
        switch (`${pluginId}.${method}`) {
          case `${SIGN_IN_VENDOR}.oauth.start`:
            return { success: true, data: subscriptions.startSignIn() };
          case `${SIGN_IN_VENDOR}.oauth.exchange`:
            return { success: true, data: await subscriptions.finishSignIn(params.callbackUrl) };
          case 'workspace.files':
            // Lists the names directly in the conversation's folder. They are sorted because
            // readdir promises no order.
            return { success: true, data: readdirSync(sessions.view(ownerSessionId).metadata.path).sort() };
          case 'email.read-message':
            return readMail(params.id);
          default: {
            const answer = plugins.call(pluginId, method, params);
            if (!answer) return { success: false, error: `No plugin here offers ${pluginId}.${method}.` };
            // Combines both sides of the call: session_id comes from the parameters, and data from
            // the answer, replacing any data in the parameters. With the session_id “s1” and an
            // answer whose data is { say: 'Done' }, “Done” is added to the conversation s1. If
            // either part is missing, the parse fails and nothing is added.
            const { data: said, success: speaks } = speechSchema.safeParse({ ...params, data: answer.data });
            if (speaks) {
              // The row and the record inside it carry the same id.
              const id = randomUUID();
              const text = agentRecord({ type: 'message', id, message: said.data.say });
              sessions.append(said.session_id, { id, role: 'assistant', text });
            }
            return { success: true, ...answer };
          }
        }
      },
    ),
  };
};
