/** What the app has to know of an agent's tools before it shows any of them. */
import type { ToolCall } from '../reducer/reducerTypes';

/**
 * The tools that the app knows, by the names that agents send, and whether a call changes files or anything else
 * outside the conversation. `knownTools` defines how each is shown.
 */
const toolMutability = {
  Bash: true,
  bash: true,
  shell: true,
  zsh: true,
  exec_command: true,
  runs: true,

  Read: false,
  read: false,
  view: false,
  Edit: true,
  edit: true,
  'file-edit': true,
  MultiEdit: true,
  multi_edit: true,
  apply_patch: true,
  Write: true,
  write: true,
  NotebookEdit: true,

  Grep: false,
  grep: false,
  Search: false,
  Glob: false,
  glob: false,
  LS: false,
  ls: false,
  list: false,
  session_history: false,

  fetch: false,
  WebFetch: false,
  web_fetch: false,
  websearch: false,
  WebSearch: false,
  web_search: false,
  browser: true,

  computer_use: true,
  phone_use: true,
  screenshot: false,
  generate_image: true,
  image_generation: true,
  describe_image: false,
  read_image: false,

  update_plan: false,
  TodoWrite: false,
  ExitPlanMode: false,
  exit_plan_mode: false,
  Task: true,
  Agent: true,
  dispatch_task: true,
  send_to_thread: true,
  close_task_thread: true,
  stop_task_thread: true,
  schedule: true,
  schedule_task: true,
  CronCreate: true,
  memory: true,
  skill: true,

  AskUserQuestion: false,
  ask_user: false,
  decision: false,
  confirm_action: false,
  request_secret: false,
  request_handoff: false,
} as const satisfies Record<string, boolean>;

export type KnownToolName = keyof typeof toolMutability;

function isKnownToolName(name: string): name is KnownToolName {
  return Object.hasOwn(toolMutability, name);
}

/** Nobody can say what an unknown tool does, so it counts as one that changes things. */
export function isMutableTool(name: string): boolean {
  return !isKnownToolName(name) || toolMutability[name];
}

const SHELL_LIKE_TOOLS: ReadonlySet<string> = new Set(['Bash', 'shell', 'zsh', 'bash']);

export function isShellLikeTool(tool: Pick<ToolCall, 'name'>): boolean {
  return SHELL_LIKE_TOOLS.has(tool.name);
}

/** Every machine can move a running command to the background, so the session's metadata doesn't count. */
export function supportsHostBackgroundTransfer(
  _metadata: unknown,
  tool: Pick<ToolCall, 'name' | 'state' | 'callId'>,
): boolean {
  return isShellLikeTool(tool) && tool.state === 'running' && Boolean(tool.callId);
}

const INTERFACE_FENCE = /```mcp-ui-resource[^\S\n]*\n\s*\{/;

/** `mcp__bank__transfer` gives "mcp__bank__", which names its MCP server. Null for tools of other kinds. */
export function mcpServerOf(tool: string): string | null {
  return /^mcp__.+?__(?=.)/.exec(tool)?.[0] ?? null;
}

/**
 * Whether the call returned an interface for the user, as only the tools of MCP servers do. Others may quote such a
 * result, as from a file or a website.
 */
export function answersWithInterface({ name, result }: Pick<ToolCall, 'name' | 'result'>): boolean {
  return mcpServerOf(name) !== null && typeof result === 'string' && INTERFACE_FENCE.test(result);
}
