/** The records of the session store. */
import type { FeedItem } from '../account/feedItem';
import type { TodoState } from '../account/todoState';
import type { UserProfile } from '../account/userProfile';
import type { GitStatus } from '../projects/gitStatus';
import type { AgentState } from '../session/agentState';
import type { GoalState } from '../session/goalState';
import type { MachineMetadata } from '../session/machineMetadata';
import type { Metadata } from '../session/sessionMetadata';
import type { Settings } from '../settings/accountSettings';
import type { LocalProxyUsage } from '../settings/localProxyUsage';
import type { LocalSettings } from '../settings/localSettings';
import type { CachedThreadProject } from '../settings/persistence';
import type { Profile } from '../settings/profile';
import type { Submission } from '../submissions/submissions';
import type { ChatItem } from '../transcript/items/chatItems';
import type { LiveStreamState } from '../transcript/live/liveStream';
import type { ListWatermark } from '../transcript/loadRules/transcriptFreshness';
import type { DisplayMessage, ReducerState, UsageSnapshot } from '../transcript/reducer/reducerTypes';
import type { DesktopUpdateStatus } from './desktopUpdateStatus';
import type { NativeUpdateStatus } from './updateStatus';

type ThinkingStatus = 'compressing' | 'requires_action';

/** Where a thread may be listed. */
export type ThreadVisibility = {
  showInHistory: boolean;
  showInWorkItems: boolean;
  showInBackgroundRuns: boolean;
  archived: boolean;
  ephemeral: boolean;
};

/** What a machine reports about a session as a thread: its title, kind and place. */
type ThreadProjection = {
  title?: string | null;
  surface?: { kind?: string | null } | null;
  visibility?: ThreadVisibility | null;
  lineage?: {
    kind?: string | null;
    parentThreadId?: string | null;
    forkPoint?: { messageId?: string | null; boundary?: string | null } | null;
  } | null;
  runtime?: { kind?: string | null; sessionInternal?: boolean | null } | null;
  legacy?: { ownerSessionId?: string | null } | null;
};

export type MessagePreview = { text: string; at: number; seq: number };

/** How an agent runs. Unknown fields are missing. */
export type RuntimeChoices = {
  permissionMode?: string;
  runtimeEffort?: string;
  fastMode?: boolean;
  sandboxPolicy?: string;
};

/** One conversation with an agent. Keys that machines send beyond these stay in the row. */
export type Session = {
  id: string;
  seq: number;
  createdAt: number;
  updatedAt: number;
  active: boolean;
  /** The last heartbeat. It alone is written in place, without notifying subscribers. */
  activeAt: number;
  /** Whether the session is live, as its machine reports it; where given, it overrides `active`. */
  connected?: boolean;
  metadata: Metadata | null;
  metadataVersion: number;
  /** A request that is completed is never among the open ones. */
  agentState: AgentState | null;
  agentStateVersion: number;
  projection?: ThreadProjection | null;
  /** "online", or when the session was last active. */
  presence: 'online' | number;
  /** A turn is running. */
  thinking: boolean;
  thinkingAt: number;
  thinkingStatus?: ThinkingStatus;
  /** What the user has written and not sent. */
  draft: string | null;
  permissionMode?: string;
  runtimeEffort: string;
  fastMode: boolean;
  sandboxPolicy: string;
  /** The values that the user's latest changes on this device replaced, until the machine reports the new ones. */
  replacedChoices?: RuntimeChoices;
  promptSuggestions?: string[];
  latestUsage?: UsageSnapshot;
  contextTokens?: number;
  contextWindowTokens?: number;
  autoCompactTokenLimit?: number;
  /** The context size at which the machine compacts the context. */
  compressionThreshold?: number;
  goal: GoalState | null;
  goalStatus: string | null;
  lastTurnError: boolean;
  /** There is a reply that the user has not seen. */
  unread: boolean;
  lastReplyTurnId: string | null;
  activeSubagentCount: number;
  backgroundRunCount: number;
  lastMessagePreview: MessagePreview | null;
  lastUserMessageAt?: number;
  /** For example "scheduled-task". */
  source?: string;
  /** The session that spawned this one. */
  ownerSessionId?: string;
  parentSessionId?: string;
  /** The agent persona to which the conversation belongs. */
  wobbaId?: string;
};

/** Fields that the store fills in when a row arrives, so that they may be missing there. */
type SettledSessionField =
  | 'metadataVersion'
  | 'agentStateVersion'
  | 'presence'
  | 'thinking'
  | 'thinkingAt'
  | 'thinkingStatus'
  | 'draft'
  | 'agentState'
  | 'permissionMode'
  | 'runtimeEffort'
  | 'fastMode'
  | 'sandboxPolicy'
  | 'promptSuggestions'
  | 'latestUsage'
  | 'contextTokens'
  | 'contextWindowTokens'
  | 'autoCompactTokenLimit'
  | 'goalStatus'
  | 'lastTurnError'
  | 'unread'
  | 'lastReplyTurnId'
  | 'activeSubagentCount'
  | 'backgroundRunCount'
  | 'lastMessagePreview';

/** A session as a machine, the server or a cache delivers it. */
export type IncomingSession = Omit<Session, SettledSessionField | 'goal'> & {
  [Field in SettledSessionField]?: Session[Field] | null;
} & { goal?: unknown };

export type Machine = {
  id: string;
  seq: number;
  createdAt: number;
  updatedAt: number;
  active: boolean;
  /** The last heartbeat. */
  activeAt: number;
  metadata: MachineMetadata | null;
  metadataVersion: number;
  hostState: unknown;
  hostStateVersion: number;
};

export type DaemonInfo = {
  /** "unknown" when the daemon reports none. */
  version: string;
  capabilities: string[];
};

export type TaskLifecycleEntry = {
  taskId: string;
  state: 'running' | 'completed' | 'error';
  updatedAt: number;
  startedAt?: number | null;
  completedAt?: number | null;
  summary?: string | null;
  description?: string | null;
  taskType?: string | null;
};

/** The resident transcript of a session: a window of it, and what is known of the rest. */
export type SessionMessages = {
  /** Oldest first. */
  messages: readonly DisplayMessage[];
  messagesMap: ReadonlyMap<string, DisplayMessage>;
  chatItems: readonly ChatItem[];
  /** The answer that closes each turn of the user's. */
  turnFinalAgentTextIds: ReadonlySet<string>;
  /** Mutated in place, and handed on from each version of this record to the next. */
  reducerState: ReducerState;
  taskLifecycle: ReadonlyMap<string, TaskLifecycleEntry>;
  /** The transcript has been loaded at least once. */
  isLoaded: boolean;
  hasOlderMessages: boolean;
  /**
   * The window ends before the newest row, since the user has paged back or follows a link. Only a page that reaches the
   * newest row and joins or replaces the window ends this.
   */
  hasNewerMessages: boolean;
  /** The end that the window follows. */
  windowDirection: 'latest' | 'older';
  isLoadingOlder: boolean;
  /** The row at which the window begins; it may produce no message. Null while that is not known. */
  oldestRowId: string | null;
  /** The last row before the window's end, or before the messages that are missing there. */
  newestRowId: string | null;
  /** The next older page ends before this sequence number. */
  nextBeforeSeq: number | null;
  /** At least this many rows lie from the window's oldest to the transcript's newest; rows written later add to it. */
  deliveredRowCount: number;
  /** The epoch of the machine's transcript ledger. */
  ledgerEpoch: number | null;
  /** The machine no longer has the transcript that the window shows, so that its newest page replaces the window. */
  isRewritten: boolean;
  /** Counts the writes between pages, so that a loading page can detect one that happened meanwhile. */
  liveWriteCount: number;
  /** The messages came from the device's cache, or were evicted. */
  isCachePlaceholder: boolean;
  /** The last write of messages; it decides which transcript is evicted first. */
  lastTouchedAt: number;
  isSyncing: boolean;
  inflightFetches: number;
  /** Why the last fetch failed, such as "session_not_found". */
  relayError: string | null;
  lastNetworkLoadAt: number;
  /** The state of the session's list row when the last successful load began. */
  networkLoadListWatermark: ListWatermark | null;
  /** The agent state last given to the reducer. */
  lastReducerAgentStateVersion?: number;
};

/** Where a window or a page begins, and the next older page continues. */
export type OlderEnd = Pick<
  SessionMessages,
  'hasOlderMessages' | 'oldestRowId' | 'nextBeforeSeq' | 'deliveredRowCount'
>;

/** A file that an agent made or changed. Keys beyond these stay as they came. */
export type SessionArtifact = {
  id: string;
  sessionId: string;
  canonicalPath: string;
  updatedAtMs: number;
  /** When the file itself was last changed. */
  modifiedAtMs?: number;
  toolCallId?: string;
  /** "created" and "updated" make it a product of the conversation. */
  operation?: string;
  /** "file" for a file; "available" while it can be opened. */
  kind?: string;
  status?: string;
  displayPath?: string;
  byteSize?: number;
};

/** A machine's report of its disks, balance, quotas and more, unparsed. */
export type MachineSnapshot = Readonly<Record<string, unknown>>;

export type SocketStatus = 'disconnected' | 'connecting' | 'connected' | 'error';

/** Everything that is keyed by an outside id is a map, so that no id can reach an object's own properties. */
type ById<T> = ReadonlyMap<string, T>;

export type StorageState = {
  settings: Settings;
  /** The server's version of `settings`; null until a readable record of any version is known. */
  settingsVersion: number | null;
  localSettings: LocalSettings;
  localProxyUsage: LocalProxyUsage;
  profile: Profile;

  sessions: ById<Session>;
  machines: ById<Machine>;
  /** The latest snapshot of each machine. */
  machineSnapshots: ById<MachineSnapshot>;
  /** The quota of each machine's vendors, keyed by the machine's id, a colon and the vendor. */
  vendorQuota: ById<unknown>;
  daemonInfoByMachine: ById<DaemonInfo>;
  /** The machine whose daemon runs on this device. */
  localMachineId: string | null;

  /** Null until loaded, and after a failed load. */
  accountFeatures: Readonly<Record<string, boolean>> | null;
  friends: ById<UserProfile>;
  /** Null marks a user whom the server doesn't know. */
  users: ById<UserProfile | null>;
  /** The newest first. */
  feedItems: readonly FeedItem[];
  feedHead: string | null;
  feedTail: string | null;
  feedHasMore: boolean;
  feedLoaded: boolean;
  friendsLoaded: boolean;
  todoState: TodoState | null;
  todosLoaded: boolean;

  sessionMessages: ById<SessionMessages>;
  /** The oldest first. */
  sessionArtifacts: ById<readonly SessionArtifact[]>;
  /** For each session and artifact, the tool calls that made or touched it. */
  sessionArtifactCalls: ById<ReadonlyMap<string, readonly string[]>>;
  sessionLiveStream: ById<LiveStreamState>;
  sessionLiveStreamInterrupted: ById<true>;
  /** Counts the restarts, ends and clearings of a session's live stream. */
  liveStreamGeneration: ById<number>;
  /** Outgoing messages; a session without any has no entry. */
  sessionSubmissions: ById<readonly Submission[]>;
  /** By the ids of projects; null where the folder is under no version control. */
  projectGitStatus: ById<{ status: GitStatus | null; readAt: number }>;
  cachedThreadProjects: readonly CachedThreadProject[];

  realtimeStatus: SocketStatus;
  realtimeMode: 'idle' | 'speaking';
  /** The session to which the voice session is bound. */
  realtimeSessionId: string | null;
  /** 0 to 1. */
  realtimeVoiceLevel: number;

  socketStatus: SocketStatus;
  socketLastConnectedAt: number | null;
  socketLastDisconnectedAt: number | null;

  /** The first load of sessions and machines has finished. */
  isDataReady: boolean;
  sessionsSyncing: boolean;
  nativeUpdateStatus: NativeUpdateStatus | null;
  showDesktopUpdateModal: boolean;
  desktopUpdateStatus: DesktopUpdateStatus | null;
};
