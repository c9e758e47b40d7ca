/** What may be done to the session store. An action that changes nothing notifies nobody. */
import type { FeedItem } from '../account/feedItem';
import type { TodoState } from '../account/todoState';
import type { RelationshipUpdatedEvent, UserProfile } from '../account/userProfile';
import type { GitStatus } from '../projects/gitStatus';
import type { Project } from '../projects/projectManager';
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
  OlderEnd,
  Session,
  SessionArtifact,
  SessionMessages,
  StorageState,
  TaskLifecycleEntry,
} from './types';

export type SessionActions = {
  applySessions(sessions: readonly IncomingSession[]): void;
  deleteSession(sessionId: string): void;
  getActiveSessions(): Session[];
  /** Without a turn id the held one stays. */
  applySessionUnread(sessionId: string, unread: boolean, lastReplyTurnId?: string | null): void;
  applySessionActivity(sessionId: string, delta: ActivityDelta): void;
  applySessionActivities(sessionId: string, deltas: readonly ActivityDelta[]): void;
  updateSessionDraft(sessionId: string, draft: string | null): void;
  updateSessionPermissionMode(sessionId: string, mode: string): void;
  updateSessionRuntimeEffort(sessionId: string, effort: string): void;
  updateSessionFastMode(sessionId: string, fastMode: boolean): void;
  updateSessionSandboxPolicy(sessionId: string, policy: string): void;
  updateSessionGoal(sessionId: string, goal: Session['goal']): void;
  /** For what the user or this device changed: no rule keeps the held fields, as it does with rows from machines. */
  updateSessionMetadata(sessionId: string, change: Partial<Metadata>): void;
};

export type UpsertMessagesOptions = {
  source?: 'network' | 'cache';
  isFirstPage?: boolean;
  /** The messages end a page, so the window is chosen anew. */
  pageBoundary?: boolean;
  /** Where the window begins with this page in it, unless it has to be cut there. */
  olderEnd?: OlderEnd;
  /** The machine's plan that came with a first page; null when it has none. */
  plan?: PlanSnapshot | null;
  /** The session's plan as it was when the page was asked for. */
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
  /** Gives the sessions whose transcripts were emptied. */
  evictResidentTranscripts(protectedIds: ReadonlySet<string>): string[];
  applyTaskLifecycle(sessionId: string, entry: TaskLifecycleEntry): void;
  applyTaskLifecycles(sessionId: string, entries: readonly TaskLifecycleEntry[]): void;
  /** Whether a tool call may have changed something on the machine. */
  isMutableToolCall(sessionId: string, toolCallId: string): boolean;
};

export type LiveStreamActions = {
  applyLiveStream(sessionId: string, event: LiveStreamEvent): void;
  /** Brings what was streamed while another screen hid the conversation. */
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
  /** With `replace`, the given machines are all there are. */
  applyMachines(machines: readonly Machine[], replace?: boolean): void;
  deleteMachine(machineId: string): void;
  setLocalMachineId(machineId: string | null): void;
  applyMachineSnapshot(machineId: string, snapshot: Readonly<Record<string, unknown>>): void;
  applyDaemonInfo(machineId: string, info: DaemonInfo): void;
  applyVendorQuota(machineId: string, quotaByVendor: Readonly<Record<string, unknown>>): void;
};

export type SettingsActions = {
  /** A change made on this device; the server's version stays. */
  applySettingsLocal(change: Partial<Settings>): void;
  /** The server's record; an older version than the held one is ignored. */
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
  /** Has the profiles fetched that the store lacks. */
  assumeUsers(userIds: readonly string[]): Promise<void>;
  applyFeedItems(items: readonly FeedItem[]): void;
  clearFeed(): void;
};

export type ProjectActions = {
  getProjects(): readonly Project[];
  getProject(projectId: string): Project | null;
  getProjectForSession(sessionId: string): Project | null;
  getProjectSessions(projectId: string): readonly string[];
  getProjectGitStatus(projectId: string): GitStatus | null;
  getSessionProjectGitStatus(sessionId: string): GitStatus | null;
  updateSessionProjectGitStatus(sessionId: string, status: GitStatus | null): void;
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

export type StorageActions = SessionActions &
  TranscriptActions &
  LiveStreamActions &
  OutboxActions &
  MachineActions &
  SettingsActions &
  SocialActions &
  ProjectActions &
  StatusActions;

export type Storage = StorageState & StorageActions;

/** How the action makers reach the store; `set` merges what it is given over the held record. */
export type StorageGet = () => Storage;
export type StorageSet = (
  change: Partial<StorageState> | ((state: Storage) => Storage | Partial<StorageState>),
) => void;
