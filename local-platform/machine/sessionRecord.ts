/** The machine's record of a conversation, and the part of it that clients see. */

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
  /** Without a display mode, an app that supports personas shows the conversation as their chat. */
  displayMode?: 'compact' | 'full';
  /** The persona to which the conversation belongs. */
  wobbaId?: string;
  /** The persona's main conversations, the oldest first, when it has had several. */
  continuationChain?: string[];
  /** Set when the next conversation began without the content of this one. */
  continuedByKind?: 'fresh';
  /** The scheduled task of which the conversation is a run. */
  scheduledTaskId?: string;
  /** Set on a voice call: the main conversation of the persona that was called. */
  liveCallOf?: string;
  liveCallRecord?: { duration: string; assignments: string[]; decisions: string[] };
  /** The connectors whose messages this conversation receives. */
  dutySources?: string[];
  /** Their names, also of those that were mounted here earlier. */
  dutySourceLabels?: Record<string, { instanceName: string }>;
  pinned?: boolean;
  manualSortKey?: number;
  manualSortAt?: number;
  /** The last message that a fork has copied from its parent. */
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
  /** 1 as soon as something was written: lists use the time of the last change to see which conversation went on. */
  seq: 0 | 1;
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
      /** The agent profile for which the conversation works. */
      ownerProfileId?: string;
    };
    /** The conversation that delegated its task to this one. */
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

/** The newest plan of a conversation, for clients that haven't loaded the rows with it. */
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
  /** The tools, or single shell commands, that the user has allowed for the rest of the conversation. */
  allowedTools: string[];
  plan: PlanSnapshot | null;
  /** The files that its agents have created, the oldest first. */
  artifacts?: Artifact[];
  /** The newest event of each reaction, by rising sequence number. */
  reactions: Reaction[];
  /** The id of the running turn. After a crash, it shows which turn was interrupted. */
  turnId: string | null;
  /** Whether the user stopped the last turn. */
  wasStopped?: boolean;
  /** The model that still answers while the chosen one waits for a restart. */
  runsModelId?: string;
};
