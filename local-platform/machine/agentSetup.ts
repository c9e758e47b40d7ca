import { resolve, sep } from 'node:path';
import type { RecordStore } from '../contract';
import type { SessionBook } from './sessions';

/** What changing the model or the permission mode of a running conversation leads to. */
export type ControlOutcome = 'applied' | 'restart_required' | 'unsupported';

export type McpServer = {
  id: string;
  name: string;
  enabled: boolean;
  toolNamePrefix: string;
  status: 'connected' | 'disconnected' | 'error';
  toolCount: number;
  transport: 'stdio' | 'streamable_http';
  command?: string;
  url?: string;
  error?: string;
  scope?: string;
};

const FIRST_MCP_SERVERS: McpServer[] = [
  {
    id: 'clock',
    name: 'World clock',
    enabled: true,
    toolNamePrefix: 'clock_',
    status: 'connected',
    toolCount: 1,
    transport: 'stdio',
    command: 'world-clock',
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
    url: 'https://weather.example/mcp',
    error: 'The station does not answer.',
  },
];

const MCP_SERVERS_KEY = 'machine/mcp-servers';
const CONTROLS_KEY = 'machine/agent-controls';
const NO_TASKS_KEY = 'machine/keeps-no-tasks';
const chosenServersKey = (sessionId: string) => `machine/mcp-servers/${sessionId}`;

const LOOKING_MODES = new Set(['plan', 'read-only']);
const CHANGING_TOOLS = new Set(['Bash', 'Write', 'Edit', 'MultiEdit']);
const PATH_BREAKS = /[\s'"`=;|&<>()]+/;
const HARMLESS_PATHS = new Set(['/dev/null']);

/** How the agent runs in each conversation, as the user has set it up, and which tools this rules out. */
export class AgentSetup {
  constructor(
    private readonly store: RecordStore,
    private readonly sessions: SessionBook,
  ) {}

  get controls(): ControlOutcome {
    return this.store.get<ControlOutcome>(CONTROLS_KEY) ?? 'applied';
  }

  /** Clients ask for this when they open a conversation. */
  setControls(outcome: ControlOutcome): void {
    this.store.set(CONTROLS_KEY, outcome);
  }

  /** Older machines have no list of tasks. Clients then show the plan of each conversation. */
  get keepsTasks(): boolean {
    return !this.store.get(NO_TASKS_KEY);
  }

  set keepsTasks(keepsTasks: boolean) {
    this.store.set(NO_TASKS_KEY, !keepsTasks);
  }

  /** Where a change needs a restart, the agent goes on with the model that it started with. */
  changeModel(sessionId: string, modelId: string): ControlOutcome {
    const { view, runsModelId = view.metadata.modelId } = this.sessions.record(sessionId);
    const outcome = this.controls;
    if (outcome === 'unsupported') return outcome;
    this.sessions.keep(sessionId, { runsModelId: outcome === 'restart_required' ? runsModelId : undefined });
    this.sessions.changeMetadata(sessionId, { modelId });
    return outcome;
  }

  mcpServers(): McpServer[] {
    return this.store.get<McpServer[]>(MCP_SERVERS_KEY) ?? FIRST_MCP_SERVERS;
  }

  /** Replaces a server with the same id. */
  addMcpServer(server: McpServer): void {
    const others = this.mcpServers().filter(({ id }) => id !== server.id);
    this.store.set(MCP_SERVERS_KEY, [...others, server]);
  }

  /** Returns false when there is no server with this id. */
  switchMcpServer(id: string, enabled: boolean): boolean {
    const server = this.mcpServers().find((other) => other.id === id);
    if (!server) return false;
    const status = server.error ? 'error' : enabled ? 'connected' : 'disconnected';
    const changed = { ...server, enabled, status } satisfies McpServer;
    const servers = this.mcpServers().map((other) => (other.id === id ? changed : other));
    this.store.set(MCP_SERVERS_KEY, servers);
    return true;
  }

  removeMcpServer(id: string): boolean {
    const servers = this.mcpServers();
    const left = servers.filter((server) => server.id !== id);
    this.store.set(MCP_SERVERS_KEY, left);
    return left.length < servers.length;
  }

  /** A conversation without a choice of its own uses the servers that are enabled. */
  chosenServers(sessionId: string): string[] {
    return (
      this.store.get<string[]>(chosenServersKey(sessionId)) ??
      this.mcpServers()
        .filter(({ enabled }) => enabled)
        .map(({ toolNamePrefix }) => toolNamePrefix)
    );
  }

  chooseServers(sessionId: string, prefixes: string[]): void {
    this.store.set(chosenServersKey(sessionId), prefixes);
  }

  /** How the agent runs, in its own words. */
  describe(sessionId: string): string {
    const { view, runsModelId } = this.sessions.record(sessionId);
    const { metadata, runtimeEffort, fastMode, permissionMode, sandboxPolicy } = view;
    const chosen = this.chosenServers(sessionId);
    const servers = this.mcpServers().filter(({ toolNamePrefix }) => chosen.includes(toolNamePrefix));
    const waiting = runsModelId && runsModelId !== metadata.modelId;
    return [
      `- Model: \`${runsModelId ?? metadata.modelId}\`${waiting ? `, after a restart \`${metadata.modelId}\`` : ''}`,
      `- Effort: \`${runtimeEffort}\`${fastMode ? ', fast' : ''}`,
      `- Permission mode: \`${permissionMode}\``,
      `- Sandbox: \`${sandboxPolicy}\``,
      `- MCP servers: ${servers.map(({ name }) => name).join(', ') || 'none'}`,
    ].join('\n');
  }

  /** The reason why the agent may not use the tool now, or null. */
  refusalOf(sessionId: string, tool: string, input: unknown): string | null {
    const { permissionMode, sandboxPolicy, metadata } = this.sessions.view(sessionId);
    if (LOOKING_MODES.has(permissionMode) && CHANGING_TOOLS.has(tool)) {
      return 'I only look and plan in this permission mode. I write no file and run no command.';
    }
    const command = tool === 'Bash' && input && typeof input === 'object' && 'command' in input;
    if (sandboxPolicy === 'unrestricted' || !command) return null;
    return leavesFolder(String(input.command), metadata.path, metadata.homeDir)
      ? 'My sandbox ends at my own folders, and this command reaches beyond them.'
      : null;
  }
}

function leavesFolder(command: string, cwd: string, home: string): boolean {
  return command
    .split(PATH_BREAKS)
    .filter((word) => (word.startsWith('/') || word.includes('..')) && !HARMLESS_PATHS.has(word))
    .some((word) => !`${resolve(cwd, word)}${sep}`.startsWith(`${resolve(home)}${sep}`));
}
