/**
 * What the parts of the sync engine use of each other. The engine's object offers all of it; each part takes just what it
 * needs: `Pick<SyncMembers, 'sessionsSync' | 'reloadSessionMessages'>`.
 */
import type { AuthCredentials } from '@/auth/credentials';
import type { StorageState } from '../store/types';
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
  /** Keep the window where it is, instead of moving it to the newest messages. */
  preserveViewport?: boolean;
  /** Set by the cursor itself, to which the load must not be handed back. */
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
  /** Schedules a reload. Frequent calls are combined. */
  reloadSessionMessages(sessionId: string): void;
  /** Reads what the transcripts on screen lack, and leaves their readers where they are. */
  refreshOpenSessionMessages(reason: 'machine-return' | 'app-active', sessionIds?: readonly string[]): void;
  /** A conversation's list shows the session. Like `loadLatestMessages`, it may take the reader to the newest page. */
  onSessionVisible(sessionId: string): void;
  /** For all other callers: refreshes the transcript, and leaves the reader's position alone. */
  refreshTranscript(sessionId: string): Promise<void>;
  onSessionDirtyHint(sessionId: string, hint: unknown): void;
  /** Whether the cursor can refresh the resident window. */
  residentTailContinuable(sessionId: string, mode?: 'open' | 'reconcile'): boolean;
  /** For every change of the store: ends what was begun for transcripts of another account or machine. */
  transcriptIdentityChanged(previous: StorageState, next: StorageState): void;
};

type OutboxMembers = {
  optimisticDelivery: {
    /** Called with records before they are written: settles the messages whose transcript rows arrive. */
    onUpsert(sessionId: string, records: readonly NormalizedMessage[]): void;
    /** Updates the message bubbles to match the session's submissions. */
    projectSubmissions(sessionId: string, submissions: readonly Submission[]): void;
  };
  invalidatePendingQueue(sessionId: string): void;
  refreshOpenSessionQueues(): void;
};

type AccountMembers = {
  /** The account's settings as the server pushed them, decoded. Changes that are still to be sent are merged into them. */
  applyPushedSettings(record: unknown, version: number): void;
  /** Fetches the profiles that the store lacks. */
  assumeUsers(userIds: readonly string[]): Promise<void>;
  /** Changes of the todo entries in the account's key-value store. */
  applyTodoSocketUpdates(changes: readonly KvChange[]): Promise<void>;
};

type LiveUpdateMembers = {
  /** Heartbeats are frequent, so they reach the store in batches. */
  addActivityUpdate(update: ActivityUpdate): void;
};

export type SyncMembers = RefreshLoops &
  TranscriptMembers &
  OutboxMembers &
  AccountMembers &
  LiveUpdateMembers & {
    encryption: Encryption;
    getCredentials(): AuthCredentials | null;
    /** Notifies optimistic delivery, then writes to the store. */
    upsertSessionMessages(sessionId: string, records: readonly NormalizedMessage[]): void;
    refreshMachines(): Promise<void>;
    /** The machine was away: what its sessions did meanwhile is unknown. */
    refreshSessionsOfReturned(machineId: string): void;
    /** The app came to the foreground. */
    onAppBecameActive(): void;
  };
