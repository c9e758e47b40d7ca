/** The actions of the session store. An action that changes nothing notifies nobody. */
import type { FeedItem } from '../account/feedItem';
import type { TodoState } from '../account/todoState';
import type { RelationshipUpdatedEvent, UserProfile } from '../account/userProfile';
import type { GitStatus } from '../projects/gitStatus';
import type { ActivityDelta } from '../session/sessionActivity';
import type { Metadata } from '../session/sessionMetadata';
import type { Settings } from '../settings/accountSettings';
import type { LocalProxyUsageRecord } from '../settings/localProxyUsage';
import type { LocalSettings } from '../settings/localSettings';
import type { Profile } from '../settings/profile';
import type { Submission } from '../submissions/submissions';
import type { LiveStreamEvent } from '../transcript/live/liveStream';
import type { FetchOutcome } from '../transcript/loadRules/transcriptFreshness';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import type { PlanSnapshot } from '../transcript/reducer/planSnapshot';
import type { LivePlan } from '../transcript/reducer/reducerTypes';
import type {
  DaemonInfo,
  IncomingSession,
  Machine,
  MachineSnapshot,
  OlderEnd,
  Session,
  SessionArtifact,
  SessionMessages,
  StorageState,
  TaskLifecycleEntry,
} from './types';

export type SessionActions = {
  /**
   * Updates can arrive out of order, and a list may have been requested before them. So a pushed row with a lower version of
   * the metadata or the agent state leaves the current one in place until the session's machine has been asked.
   * @param rowsAtRequestStart for rows requested from a machine: the store's rows at that time, none of which can be newer
   */
  applySessions(
    sessions: readonly IncomingSession[],
    rowsAtRequestStart?: ReadonlyMap<string, Session>,
  ): void;
  /** An archived session may return, and then finds what the user had written to it. */
  deleteSession(sessionId: string, options?: { isArchived?: boolean }): void;
  getActiveSessions(): Session[];
  /** Without a turn id, the current one stays. */
  applySessionUnread(sessionId: string, unread: boolean, lastReplyTurnId?: string | null): void;
  applySessionActivity(sessionId: string, delta: ActivityDelta): void;
  applySessionActivities(sessionId: string, deltas: readonly ActivityDelta[]): void;
  updateSessionDraft(sessionId: string, draft: string | null): void;
  updateSessionPermissionMode(sessionId: string, mode: string): void;
  updateSessionRuntimeEffort(sessionId: string, effort: string): void;
  updateSessionFastMode(sessionId: string, fastMode: boolean): void;
  updateSessionSandboxPolicy(sessionId: string, policy: string): void;
  updateSessionGoal(sessionId: string, goal: Session['goal']): void;
  /** For changes by the user or this device. They always apply, whereas a machine's row may leave newer fields in place. */
  updateSessionMetadata(sessionId: string, change: Partial<Metadata>): void;
};

export type UpsertMessagesOptions = {
  source?: 'network' | 'cache';
  isFirstPage?: boolean;
  /** The messages end a page, so the window is selected again. */
  pageBoundary?: boolean;
  /** Where the window begins with this page in it, unless it has to be cut there. */
  olderEnd?: OlderEnd;
  /** The machine's plan that came with a first page; null when it has none. */
  plan?: PlanSnapshot | null;
  /** The session's plan when the page was requested. */
  planAtRequestStart?: LivePlan | null;
};

export type UpsertMessagesResult = { changed: string[]; hasReadyEvent: boolean };

type MessagesPagination = Pick<
  SessionMessages,
  | 'hasOlderMessages'
  | 'ledgerEpoch'
  | 'isRewritten'
  | 'hasNewerMessages'
  | 'windowDirection'
  | 'isLoadingOlder'
>;

export type TranscriptActions = {
  upsertSessionMessages(
    sessionId: string,
    records: readonly NormalizedMessage[],
    options?: UpsertMessagesOptions,
  ): UpsertMessagesResult;
  applySessionMessagesLocal(
    sessionId: string,
    records: readonly NormalizedMessage[],
    hasOlderMessages: boolean,
    options?: Omit<UpsertMessagesOptions, 'pageBoundary'>,
  ): UpsertMessagesResult;
  removeOptimisticUserMessage(sessionId: string, localId: string): void;
  updateMessagesPagination(sessionId: string, change: Partial<MessagesPagination>): void;
  setSessionMessagesStatus(
    sessionId: string,
    change: Partial<Pick<SessionMessages, 'isLoaded' | 'isSyncing' | 'relayError'>>,
  ): void;
  beginSessionMessagesFetch(sessionId: string): void;
  endSessionMessagesFetch(sessionId: string, outcome: FetchOutcome): void;
  resetSessionMessages(sessionId: string): void;
  /** Returns the sessions whose transcripts were emptied. */
  evictResidentTranscripts(protectedIds: ReadonlySet<string>): string[];
  applyTaskLifecycle(sessionId: string, entry: TaskLifecycleEntry): void;
  applyTaskLifecycles(sessionId: string, entries: readonly TaskLifecycleEntry[]): void;
  /** Whether a tool call may have changed something on the machine. */
  isMutableToolCall(sessionId: string, toolCallId: string): boolean;
};

export type LiveStreamActions = {
  applyLiveStream(sessionId: string, event: LiveStreamEvent): void;
  /** Shows what was streamed while another screen covered the conversation. */
  uncoverLiveStream(sessionId: string): void;
  clearLiveStream(sessionId: string): void;
  markLiveStreamInterrupted(sessionId: string, interrupted: boolean): void;
  getLiveStreamGeneration(sessionId: string): number;
};

export type OutboxActions = {
  applySubmissions(sessionId: string, submissions: readonly Submission[]): void;
  recordSessionArtifactCall(sessionId: string, artifact: SessionArtifact): void;
  recordSessionArtifactCalls(sessionId: string, artifacts: readonly SessionArtifact[]): void;
  applySessionArtifacts(sessionId: string, artifacts: readonly SessionArtifact[]): void;
};

export type MachineActions = {
  /** With `replace`, machines that are not given are removed. */
  applyMachines(machines: readonly Machine[], replace?: boolean): void;
  deleteMachine(machineId: string): void;
  setLocalMachineId(machineId: string | null): void;
  applyMachineSnapshot(machineId: string, snapshot: MachineSnapshot): void;
  applyDaemonInfo(machineId: string, info: DaemonInfo): void;
  applyVendorQuota(machineId: string, quotaByVendor: Readonly<Record<string, unknown>>): void;
};

export type SettingsActions = {
  /** A change made on this device; the server's version stays. */
  applySettingsLocal(change: Partial<Settings>): void;
  /** The server's record; a version older than the current one is ignored. */
  applySettings(settings: Settings, version: number): void;
  applyLocalSettings(change: Partial<LocalSettings>): void;
  applyLocalProxyUsage(record: LocalProxyUsageRecord): void;
  applyProfile(profile: Profile): void;
};

export type SocialActions = {
  applyAccountFeatures(features: Readonly<Record<string, boolean>> | null): void;
  applyTodos(todos: TodoState): void;
  applyFriends(friends: readonly UserProfile[]): void;
  applyRelationshipUpdate(event: RelationshipUpdatedEvent): void;
  getFriend(userId: string): UserProfile | undefined;
  getAcceptedFriends(): UserProfile[];
  applyUsers(users: ReadonlyMap<string, UserProfile | null>): void;
  /** Null for a user whom the server doesn't know. */
  getUser(userId: string): UserProfile | null | undefined;
  /** Fetches the profiles that the store lacks. */
  assumeUsers(userIds: readonly string[]): Promise<void>;
  applyFeedItems(items: readonly FeedItem[]): void;
  clearFeed(): void;
};

export type ProjectActions = {
  /** For all sessions of the project. Null when its folder is under no version control. */
  applyGitStatus(sessionId: string, status: GitStatus | null): void;
  upsertThreadProject(project: { machineId: string; workdir: string }): void;
  deleteThreadProject(machineId: string, workdir: string): void;
  /** Takes the folders in the order that the user chose. */
  setThreadProjectOrder(machineId: string, workdirs: readonly string[]): void;
};

export type StatusActions = {
  applyReady(): void;
  setSessionsSyncing(syncing: boolean): void;
  applyNativeUpdateStatus(status: StorageState['nativeUpdateStatus']): void;
  applyDesktopUpdateStatus(status: StorageState['desktopUpdateStatus']): void;
  setShowDesktopUpdateModal(show: boolean): void;
  setRealtimeStatus(status: StorageState['realtimeStatus']): void;
  setRealtimeMode(mode: StorageState['realtimeMode']): void;
  setRealtimeSessionId(sessionId: string | null): void;
  setRealtimeVoiceLevel(level: number): void;
  setSocketStatus(status: StorageState['socketStatus']): void;
};

type StorageActions = SessionActions &
  TranscriptActions &
  LiveStreamActions &
  OutboxActions &
  MachineActions &
  SettingsActions &
  SocialActions &
  ProjectActions &
  StatusActions;

export type Storage = StorageState & StorageActions;

/** How actions reach the store; `set` merges the change into the current state. */
export type StorageGet = () => Storage;
export type StorageSet = (
  change: Partial<StorageState> | ((state: Storage) => Storage | Partial<StorageState>),
) => void;
