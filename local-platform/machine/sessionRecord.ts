/** What a machine keeps of each conversation, and the part of it that clients see. */

export type SessionMetadata = {
  path: string;
  host: string;
  machineId: string;
  name: string;
  vendor: string;
  flavor: string;
  version: string;
  os: string;
  homeDir: string;
  pelluHomeDir: string;
  modelId: string;
  permissionMode: string;
  /** The commands that the agent understands. */
  slashCommands: readonly string[];
  /** Without one, an app that knows personas shows the conversation as their chat. */
  displayMode?: 'compact' | 'full';
  /** The persona whose conversation it is. */
  wobbaId?: string;
  /** A persona's main conversations, the oldest first, on each that goes on from another. */
  continuationChain?: string[];
  /** The next one began without what this one says. */
  continuedByKind?: 'fresh';
  /** The main conversation of the persona that was called; this one is the call's. */
  liveCallOf?: string;
  liveCallRecord?: { duration: string; assignments: string[]; decisions: string[] };
  /** The connectors whose messages reach it. */
  dutySources?: string[];
  pinned?: boolean;
  manualSortKey?: number;
  manualSortAt?: number;
  /** Where the history ends that a fork took over from its parent. */
  contextSnapshot?: { visibleHistoryMaterialized: true; inheritedVisibleLastMessageId: string };
};

export type PermissionRequest = { tool: string; arguments: unknown; createdAt: number };

export type SettledPermission = PermissionRequest & {
  completedAt: number;
  status: 'approved' | 'denied' | 'canceled';
  reason?: string;
  mode?: string;
  allowedTools?: string[];
  decision?: 'approved' | 'approved_for_session' | 'denied' | 'abort';
};

export type AgentState = {
  controlledByUser: boolean;
  requests: Record<string, PermissionRequest>;
  completedRequests: Record<string, SettledPermission>;
};

export type Goal = {
  objective: string;
  status: 'active' | 'paused' | 'blocked' | 'usage_limited' | 'budget_limited' | 'complete';
  tokenBudget: number | null;
  tokensUsed: number;
  consecutiveFailures: number;
  createdAt: string;
  updatedAt: string;
};

export type SessionView = {
  id: string;
  /** Stays as it is: lists see by the time of the last change which conversation went on. */
  seq: number;
  createdAt: number;
  updatedAt: number;
  active: boolean;
  activeAt: number;
  connected: boolean;
  metadata: SessionMetadata;
  metadataVersion: number;
  agentState: AgentState;
  agentStateVersion: number;
  projection: {
    surface: {
      kind: 'chat';
      /** The agent profile whose work it is. */
      ownerProfileId?: string;
    };
    /** The conversation that handed its task on to this one. */
    lineage?: { parentThreadId: string };
    visibility: {
      showInHistory: boolean;
      showInWorkItems: boolean;
      showInBackgroundRuns: boolean;
      archived: boolean;
      ephemeral: boolean;
    };
  };
  thinking: boolean;
  thinkingAt: number;
  permissionMode: string;
  runtimeEffort: string;
  fastMode: boolean;
  sandboxPolicy: string;
  contextTokens: number;
  contextWindowTokens: number;
  goal: Goal | null;
  goalStatus: string | null;
  lastTurnError: boolean;
  unread: boolean;
  lastReplyTurnId: string | null;
  lastMessagePreview: { text: string; at: number; seq: number } | null;
  lastUserMessageAt: number;
};

export type PlanItem = { id: string; content: string; status: 'pending' | 'in_progress' | 'completed' };

/** The newest plan of a conversation, for clients whose window does not reach back to it. */
export type PlanSnapshot = { todos: PlanItem[]; timestamp: number; sourceEntryId: string };

export type Reaction = {
  seq: number;
  messageId: string;
  emoji: string;
  actor: 'user' | 'agent';
  action: 'add' | 'remove';
  createdAt: string;
};

/** A file that an agent has written. */
export type Artifact = {
  id: string;
  sessionId: string;
  canonicalPath: string;
  toolCallId: string;
  kind: 'file';
  operation: 'created' | 'updated';
  status: 'available' | 'missing';
  byteSize: number;
  modifiedAtMs: number;
  updatedAtMs: number;
};

export type SessionRecord = {
  view: SessionView;
  /** Tools, or single shell commands, that the user allowed for the rest of the conversation. */
  allowedTools: string[];
  plan: PlanSnapshot | null;
  /** What its agents have made, the oldest first. */
  artifacts?: Artifact[];
  /** The newest event of each reaction, by rising sequence number. */
  reactions: Reaction[];
  /** The turn under way; found after a crash, it tells which turn was cut short. */
  turnId: string | null;
  /** The user stopped the last turn. */
  wasStopped?: boolean;
  /** The model that still answers, while the chosen one waits for a restart. */
  runsModelId?: string;
};
