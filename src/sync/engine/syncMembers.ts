/**
 * What the parts of the sync engine ask of each other. The engine's object offers all of it; each part takes just what it
 * needs: `Pick<SyncMembers, 'applySessions' | 'reloadSessionMessages'>`.
 */
import type { AuthCredentials } from '@/auth/credentials';
import type { IncomingSession, Session, StorageState } from '../store/types';
import type { Submission } from '../submissions/submissions';
import type { TranscriptRequestScopes } from '../transcript/loadRules/requestScopes';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import type { TranscriptCursorRuntime } from '../transcript/windowSync/transcriptCursorRuntime';
import type { TranscriptEffectRunner } from '../transcript/windowSync/transcriptEffectRunner';
import type { ActivityUpdate } from './activityAccumulator';
import type { Encryption } from './codec';
import type { InvalidateSync } from './invalidateSync';

export type VisibleLoadOptions = {
  /** Load even when the resident window is fresh. */
  force?: boolean;
  /** The screens' syncing and loaded flags stay as they are. */
  silent?: boolean;
  /** Keep the window where it is; otherwise it goes to the latest end. */
  preserveViewport?: boolean;
  /** Asked for by the cursor, which must not get the work back. */
  page?: boolean;
  /** For the log. */
  reason?: string;
};

/** One entry of the account's key-value store that was written; without a value it was deleted. */
export type KvChange = { key: string; value?: string | null; version: number };

type RefreshLoop = Pick<InvalidateSync, 'invalidate' | 'invalidateAndAwait'>;

export type RefreshLoops = {
  sessionsSync: RefreshLoop;
  settingsSync: RefreshLoop;
  profileSync: RefreshLoop;
  machinesSync: RefreshLoop;
  pushTokenSync: RefreshLoop;
  nativeUpdateSync: RefreshLoop;
  friendsSync: RefreshLoop;
  friendRequestsSync: RefreshLoop;
  feedSync: RefreshLoop;
  todosSync: RefreshLoop;
  uiSlotsSync: RefreshLoop;
};

export type TranscriptMembers = {
  /** Who owns a transcript request. */
  transcriptScopes: TranscriptRequestScopes;
  transcriptCursor: TranscriptCursorRuntime;
  transcriptSyncRunner: TranscriptEffectRunner;
  /** Loads the newest page where needed. Completes when the load has been handled, and never fails. */
  loadVisibleSessionMessages(sessionId: string, options?: VisibleLoadOptions): Promise<void>;
  /** The full records of chosen messages, the oldest first; nothing is written. */
  loadSessionMessageDetails(sessionId: string, messageIds: readonly string[]): Promise<NormalizedMessage[]>;
  /** Asks for a reload, which comes soon and not too often. */
  reloadSessionMessages(sessionId: string): void;
  refreshOpenSessionMessages(reason: 'socket-reconnect' | 'app-active'): void;
  /** A conversation's list shows the session. Like `loadLatestMessages`, it may take the reader to the newest page. */
  onSessionVisible(sessionId: string): void;
  /** For everything but that list: brings the transcript up to date, and leaves a reader where they are in it. */
  refreshTranscript(sessionId: string): Promise<void>;
  onSessionDirtyHint(sessionId: string, hint: unknown): void;
  supportsTranscriptCursor(sessionId: string): boolean;
  supportsTranscriptViewSyncV2(sessionId: string): boolean;
  /** Whether the cursor can bring the resident window up to date. */
  residentTailContinuable(sessionId: string, mode?: 'open' | 'reconcile'): boolean;
  /** For every change of the store: ends what was begun for transcripts of another account or machine. */
  transcriptIdentityChanged(previous: StorageState, next: StorageState): void;
};

type OutboxMembers = {
  optimisticDelivery: {
    /** Called with records before they are written: settles the messages whose transcript rows arrive. */
    onUpsert(sessionId: string, records: readonly NormalizedMessage[]): void;
    /** Brings the bubbles in line with the session's submissions. */
    projectSubmissions(sessionId: string, submissions: readonly Submission[]): void;
  };
  invalidatePendingQueue(sessionId: string): void;
  refreshOpenSessionQueues(): void;
};

type AccountMembers = {
  /** The account's settings as the server pushed them, decoded: what still waits to be sent is laid over them. */
  applyPushedSettings(record: unknown, version: number): void;
  /** Fetches the profiles that the store lacks. */
  assumeUsers(userIds: readonly string[]): Promise<void>;
  /** Changes of the todo entries in the account's key-value store. */
  applyTodoSocketUpdates(changes: readonly KvChange[]): Promise<void>;
};

type LiveUpdateMembers = {
  /** Heartbeats are many; they reach the store in batches. */
  addActivityUpdate(update: ActivityUpdate): void;
  /** What the daemon of another machine tells by way of the server. The guard holds while the same account is signed in. */
  dispatchDaemonNotification(
    channel: string,
    data: unknown,
    sourceMachineId: string,
    guard?: { current(): boolean },
  ): void;
};

export type SyncMembers = RefreshLoops &
  TranscriptMembers &
  OutboxMembers &
  AccountMembers &
  LiveUpdateMembers & {
    encryption: Encryption;
    getCredentials(): AuthCredentials | null;
    hasServerAccess(): boolean;
    /** Null without server access. */
    getAvailableServerUrl(): string | null;
    /** Passes on the sessions that this device has not deleted or archived. */
    applySessions(sessions: readonly IncomingSession[], heldWhenAsked?: ReadonlyMap<string, Session>): void;
    /** Tells optimistic delivery, then writes the store. */
    upsertSessionMessages(sessionId: string, records: readonly NormalizedMessage[]): void;
    refreshMachines(): Promise<void>;
    /** The app came to the foreground. */
    onAppBecameActive(): void;
  };
