/*
 * Keeps the conversations of the machine in memory and writes each changed record through to the
 * store. Changes build a new record, save it and then, for those that clients should hear of, send
 * an event with the new state. Records are loaded once, when the book is constructed, while a
 * transcript is opened on first use. Appending a row touches both: the transcript takes the row,
 * and the record gets the times and preview that go with it.
 */
import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../contract';
import type { Clock } from './clock';
import type { MachineEvents } from './events';
import type { MachineIdentity } from './identity';
import type { AgentState, SessionMetadata, SessionRecord, SessionView } from './sessionRecord';
import { type RowDraft, readableText, type TranscriptRow } from './transcript/rows';
import { type ReadyRows, Transcript } from './transcript/transcript';

/** The name a conversation carries until it gets a title; clients translate it. */
export const UNTITLED_NAME = '新对话';
export const DEFAULT_MODEL_ID = 'stand-in';
/** The default that the user has chosen. */
export const DEFAULT_MODEL_KEY = 'machine/default-profile';
/** The model of an edition that uses a single one. */
export const ONLY_MODEL_KEY = 'machine/only-profile';
/**
 * The size given to every new session as contextWindowTokens.
 */
export const CONTEXT_WINDOW_TOKENS = 200_000;
/**
 * Counted in UTF-16 units, as slice does.
 */
const PREVIEW_MAX_CHARS = 160;
/** Commands that the agent understands with and without the slash. */
const SLASH_COMMANDS = ['help', 'markdown', 'plan'];

/**
 * Followed by the session id. The constructor finds the stored sessions by this prefix, so a
 * change of it would hide them.
 */
const KEY_PREFIX = 'machine/session/';

/**
 * The user's choice wins over the single model of the edition, and the constant is used when
 * neither is stored.
 */
export const defaultModelId = (store: RecordStore) =>
  store.get<string>(DEFAULT_MODEL_KEY) ?? store.get<string>(ONLY_MODEL_KEY) ?? DEFAULT_MODEL_ID;

/**
 * Only the path is required. Without an id a random one is taken, and the other fields have
 * defaults in create.
 */
export type NewSession = {
  id?: string;
  path: string;
  name?: string;
  modelId?: string;
  permissionMode?: string;
  runtimeEffort?: string;
  createdAt?: number;
};

/**
 * The machine's conversations: their records and transcripts, and the events that clients receive when these change.
 */
export class SessionBook {
  #records = new Map<string, SessionRecord>();
  /**
   * Filled on demand by transcript, so this may hold fewer entries than the records.
   */
  #transcripts = new Map<string, Transcript>();

  constructor(
    private readonly store: RecordStore,
    private readonly identity: MachineIdentity,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
    private readonly readyRows: ReadonlyMap<string, ReadyRows>,
    /** Whether to hide a stored session, because its ready-made rows don't exist in this run. */
    hidden: (sessionId: string) => boolean,
  ) {
    // A hidden session is merely left out of memory. Its record stays in the store and can appear
    // again in a later run.
    for (const [, record] of store.entries<SessionRecord>(KEY_PREFIX)) {
      if (!hidden(record.view.id)) this.#records.set(record.view.id, record);
    }
  }

  has(id: string): boolean {
    return this.#records.has(id);
  }

  /**
   * Throws for an unknown id, and the methods that read or change a session depend on that check.
   */
  record(id: string): SessionRecord {
    const record = this.#records.get(id);
    if (!record) throw new OperationError('session not found');
    return record;
  }

  view(id: string): SessionView {
    return this.record(id).view;
  }

  records(): SessionRecord[] {
    return [...this.#records.values()];
  }

  /**
   * Returns either the archived sessions or the others, not both.
   */
  views({ archived }: { archived: boolean }): SessionView[] {
    return this.records()
      .map((record) => record.view)
      .filter((view) => view.projection.visibility.archived === archived);
  }

  transcript(id: string): Transcript {
    // Called for its check alone: without it, an unknown id would get a new transcript.
    this.record(id);
    let transcript = this.#transcripts.get(id);
    if (!transcript) {
      // The same instance is reused from here on, so that all callers share one state of the rows.
      transcript = new Transcript(this.store, id, this.readyRows.get(id) ?? null);
      this.#transcripts.set(id, transcript);
    }
    return transcript;
  }

  create(session: NewSession): SessionView {
    // One value for all times of the new session, so they agree with each other.
    const now = session.createdAt ?? this.clock.now();
    const permissionMode = session.permissionMode ?? 'default';
    const id = session.id ?? randomUUID();
    // Ready-made rows count as written content, so such a session starts with seq 1, and others
    // get it with their first row.
    const view: SessionView = {
      id,
      seq: this.readyRows.has(id) ? 1 : 0,
      createdAt: now,
      updatedAt: now,
      active: true,
      activeAt: now,
      connected: true,
      metadata: {
        path: session.path,
        host: this.identity.host,
        machineId: this.identity.id,
        name: session.name ?? UNTITLED_NAME,
        vendor: 'norvo',
        flavor: 'norvo',
        version: this.identity.version,
        os: this.identity.platform,
        homeDir: this.identity.homeDir,
        pelluHomeDir: this.identity.toolHomeDir,
        modelId: session.modelId ?? defaultModelId(this.store),
        permissionMode,
        slashCommands: SLASH_COMMANDS,
      },
      metadataVersion: 1,
      agentState: { controlledByUser: false, requests: {}, completedRequests: {} },
      agentStateVersion: 1,
      projection: {
        surface: { kind: 'chat' },
        visibility: {
          showInHistory: true,
          showInWorkItems: false,
          showInBackgroundRuns: false,
          archived: false,
          ephemeral: false,
        },
      },
      thinking: false,
      thinkingAt: 0,
      permissionMode,
      runtimeEffort: session.runtimeEffort ?? 'default',
      fastMode: false,
      sandboxPolicy: 'workspace_write',
      contextTokens: 0,
      contextWindowTokens: CONTEXT_WINDOW_TOKENS,
      goal: null,
      goalStatus: null,
      lastTurnError: false,
      unread: false,
      lastReplyTurnId: null,
      lastMessagePreview: null,
      lastUserMessageAt: now,
    };
    // Saved before the event, so a listener can already look up the session.
    this.#save({ view, allowedTools: [], plan: null, reactions: [], turnId: null });
    this.events.sessionCreated(view);
    return view;
  }

  /** Changes the part of the record that only the machine sees. */
  keep(id: string, change: Partial<Omit<SessionRecord, 'view'>>): void {
    // Sends no event, since clients don't see these fields. A field given as undefined overwrites
    // the old value.
    this.#save({ ...this.record(id), ...change });
  }

  /** Changes the session's record without an event of its own, for changes that another event reports. */
  set(id: string, change: Partial<SessionView>): SessionView {
    const record = this.record(id);
    // A shallow merge: a nested object such as metadata or projection has to be passed whole.
    const view = { ...record.view, ...change };
    this.#save({ ...record, view });
    return view;
  }

  /**
   * Like set, but clients receive the whole new view.
   */
  change(id: string, change: Partial<SessionView>): SessionView {
    const view = this.set(id, change);
    this.events.sessionChanged(view);
    return view;
  }

  /**
   * Merges single fields and raises the version by one, so that clients can order the changes they
   * receive.
   */
  changeMetadata(id: string, change: Partial<SessionMetadata>): void {
    const { metadata, metadataVersion } = this.view(id);
    const view = this.set(id, {
      metadata: { ...metadata, ...change },
      metadataVersion: metadataVersion + 1,
    });
    this.events.metadataChanged(id, view.metadata, view.metadataVersion);
  }

  /**
   * Unlike changeMetadata, this replaces the whole agent state. Callers pass the requests that
   * should remain too.
   */
  changeAgentState(id: string, agentState: AgentState): void {
    const version = this.view(id).agentStateVersion + 1;
    this.set(id, { agentState, agentStateVersion: version });
    this.events.agentStateChanged(id, agentState, version);
  }

  /** An archived session is no longer active on the machine until it is restored. */
  archive(id: string, archived: boolean): SessionView {
    // Restoring counts as the restart for which a newly chosen model waits, so the note about the
    // old model is dropped.
    if (!archived) this.keep(id, { runsModelId: undefined });
    const { projection } = this.view(id);
    return this.change(id, {
      active: !archived,
      connected: !archived,
      activeAt: this.clock.now(),
      projection: { ...projection, visibility: { ...projection.visibility, archived } },
    });
  }

  remove(id: string): void {
    // Has to run first: transcript throws once the record is gone, and for an unknown id this
    // stops the removal before anything is deleted.
    this.transcript(id).erase();
    this.#transcripts.delete(id);
    this.#records.delete(id);
    this.store.delete(KEY_PREFIX + id);
    this.events.sessionDeleted(id);
  }

  /** Writes a row and reports it to clients. A row whose id exists already is neither written nor reported again. */
  append(id: string, draft: RowDraft): TranscriptRow | null {
    const transcript = this.transcript(id);
    // Read before the append, which moves the head. The event carries it so that a client can
    // notice a gap before the new row.
    const prevSeq = transcript.headSeq;
    const row = transcript.append(draft, this.clock.now());
    if (!row) return null;
    const text = readableText(row);
    // The times come from the row, not from a second look at the clock. Only a user's row moves
    // lastUserMessageAt, and a row without readable text leaves the earlier preview in place.
    this.set(id, {
      seq: 1,
      updatedAt: row.createdAt,
      activeAt: row.createdAt,
      ...(row.role === 'user' ? { lastUserMessageAt: row.createdAt } : {}),
      ...(text
        ? {
            lastMessagePreview: { text: text.slice(0, PREVIEW_MAX_CHARS), at: row.createdAt, seq: row.seq },
          }
        : {}),
    });
    // Sent after the record is saved. The epoch and the previous number belong to the event and
    // aren't part of the returned row.
    this.events.rowAppended(id, { ...row, ledgerEpoch: transcript.epoch, prevSeq });
    return row;
  }

  /**
   * Memory and store are written together. Saved records are replaced rather than edited, so a
   * view handed out earlier keeps its old values.
   */
  #save(record: SessionRecord): void {
    this.#records.set(record.view.id, record);
    this.store.set(KEY_PREFIX + record.view.id, record);
  }
}
