/** What the message reducer remembers of a session, and the display messages that it makes. */
import type { ToolStep } from '../items/toolStep';
import type { BubbleAttachment, MessageMeta } from '../records/messageMeta';
import type {
  AgentEvent,
  AgentTextError,
  PermissionDecision,
  ToolResultPermissions,
} from '../records/normalizedMessage';
import type { TracerState } from './sidechainTracer';

export type { AgentEvent };

/** The state of one session. It is mutated, and belongs to one transcript record of the store. */
export type ReducerState = {
  /** Every row by its id, in the order of creation, side chains included. */
  messages: Map<string, ReducerMessage>;
  /** The records processed so far: a user record maps to its row, any other to itself. */
  messageIds: Map<string, string>;
  /** The row of each tool call of the main chain. */
  toolIdToMessageId: Map<string, string>;
  /** The row of each tool call of a side chain. */
  sidechainToolIdToMessageId: Map<string, string>;
  /** The permission requests of the agent state, by call id. */
  permissions: Map<string, PermissionEntry>;
  /** The rows of each side chain, by the id of the task call that opened it. */
  sidechains: Map<string, ReducerMessage[]>;
  /** The row that shows each side chain, by the id of its task call. */
  taskRows: Map<string, string>;
  /** Results that came before their call. */
  pendingToolResults: Map<string, PendingToolResult>;
  tracerState: TracerState;
  latestUsage?: UsageSnapshot;
  latestTodos?: LivePlan;
};

export type ReducerMessage = {
  id: string;
  /** The record from which the row was made. */
  realID: string;
  /** The record's place in the transcript's ledger, if the machine has sent it. */
  seq?: number;
  role: 'user' | 'agent';
  createdAt: number;
  text: string | null;
  isThinking?: boolean;
  isInterim?: boolean;
  error?: AgentTextError;
  images?: DisplayImage[];
  tool: ToolCall | null;
  event: AgentEvent | null;
  meta?: MessageMeta;
  /** The record whose result completed the tool. */
  resultRealID?: string;
  /** Only on rows of a side chain: the id of the task call that opened it. */
  sidechainId?: string;
  /** Only on the row of a task call that shows a side chain: the call's id. */
  taskCallId?: string;
};

export type ToolState = 'running' | 'completed' | 'error';

export type ToolCall = {
  name: string;
  state: ToolState;
  input: unknown;
  createdAt: number;
  startedAt: number | null;
  completedAt: number | null;
  description: string | null;
  result?: unknown;
  /** Only on calls of the main chain. */
  callId?: string;
  permission?: ToolPermission;
  /** What a finished call did, which is kept when its input is dropped. Null if it can't be described. */
  step?: ToolStep | null;
};

type PermissionStatus = 'pending' | 'approved' | 'denied' | 'canceled';

export type ToolPermission = {
  /** The call id. */
  id: string;
  status: PermissionStatus;
  reason?: string;
  mode?: string;
  allowedTools?: string[];
  decision?: PermissionDecision;
  /** Set when the answer came with the tool's result: it then is final. */
  date?: number;
};

export type PermissionEntry = {
  tool: string;
  arguments: unknown;
  createdAt: number;
  completedAt?: number;
  status: PermissionStatus;
  reason?: string;
  mode?: string;
  allowedTools?: string[];
  decision?: PermissionDecision;
};

export type PendingToolResult = {
  /** The record that carried the result. */
  rowId: string;
  createdAt: number;
  content: unknown;
  isError: boolean;
  permissions?: ToolResultPermissions;
};

export type UsageSnapshot = {
  inputTokens: number;
  outputTokens: number;
  cacheCreation: number;
  cacheRead: number;
  contextSize: number;
  timestamp: number;
};

/** The agent's list of steps, with those that it has finished and no longer lists. */
export type LivePlan = {
  todos: PlanItem[];
  timestamp: number;
  completedCount?: number;
  totalCount?: number;
  planRevision?: number;
  /** The transcript entry from which the machine took it; missing on a plan that was put together here. */
  sourceEntryId?: string;
  /** Some completed items are counted but not listed. */
  countsStale?: boolean;
};

export type PlanItem = {
  id: string;
  content: string;
  status: 'pending' | 'in_progress' | 'completed';
  priority?: 'high' | 'medium' | 'low';
  /** The conversation that works on it. */
  thread_id?: string;
  /** "user" or "external", while it can't go on. */
  waiting_on?: string;
  note?: string;
};

export type DisplayImage = {
  media_type?: string;
  /** The image itself, in Base64. */
  data?: string;
  file_id?: string;
  /** Kept by the machine under this id, for the message `message_id`. */
  object_id?: string;
  message_id?: string;
  url?: string;
  file_path?: string;
  display_only?: true;
};

type DisplayMessageBase = {
  id: string;
  /** The record from which the message was made; several messages may share it. */
  realID?: string;
  /** That record's place in the transcript's ledger, if the machine has sent it. */
  seq?: number;
  createdAt: number;
  meta?: MessageMeta;
};

export type UserTextMessage = DisplayMessageBase & {
  kind: 'user-text';
  text: string;
  displayText?: string;
  images?: DisplayImage[];
  attachments?: BubbleAttachment[];
};

export type AgentTextMessage = DisplayMessageBase & {
  kind: 'agent-text';
  text: string;
  isThinking?: true;
  isInterim?: true;
  error?: AgentTextError;
  images?: DisplayImage[];
};

export type ToolCallMessage = DisplayMessageBase & {
  kind: 'tool-call';
  tool: ToolCall;
  resultRealID?: string;
  /** The side chain that the call opened. */
  children: DisplayMessage[];
  /** The records that make up the side chain's end, where `children` was emptied to save memory. */
  sidechainRecordIds?: string[];
};

export type AgentEventMessage = DisplayMessageBase & { kind: 'agent-event'; event: AgentEvent };

/** A snapshot: later records lead to new messages, and never mutate one that was returned. */
export type DisplayMessage = UserTextMessage | AgentTextMessage | ToolCallMessage | AgentEventMessage;

export type ReducerResult = {
  /** The messages that changed, in the order in which each first did. */
  messages: DisplayMessage[];
  usage?: Omit<UsageSnapshot, 'timestamp'>;
  /** The agent has reported for the first time that it is ready. */
  hasReadyEvent?: true;
};
