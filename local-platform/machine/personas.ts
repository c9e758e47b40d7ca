/*
 * Keeps the personas as records in the store and links them to conversations in the session book.
 * The link runs both ways: a persona names its current and earlier main conversations, and a
 * conversation started here carries the persona's id as `wobbaId` in its metadata. Threads aren't
 * stored as such; they are the persona's unarchived conversations without the main ones. Methods
 * read the records from the store on each call, so there is no copy to keep in step. Changes are
 * saved before `personaChanged` is sent, so a listener that reads again finds the new state.
 */
import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { OperationError, type RecordStore } from '../contract';
import type { Beginning } from './beginnings';
import type { Cards } from './cards';
import type { Clock } from './clock';
import type { MachineEvents } from './events';
import { seedPersonas } from './personaSeed';
import type { SessionRecord } from './sessionRecord';
import type { SessionBook } from './sessions';
import { editedFile } from './transcript/rows';

/**
 * Must equal the id that `seedPersonas` gives to the default persona, since `ownerOf` falls back
 * to it.
 */
export const DEFAULT_PERSONA_ID = 'default';

const KEY_PREFIX = 'machine/persona/';

export type NewPersona = {
  name: string;
  color: string;
  memoryMode: 'shared' | 'independent';
  workdir?: string;
};

/**
 * `memoryMode` isn't among these, so it stays as chosen at creation.
 */
export type PersonaChange = Partial<Pick<NewPersona, 'name' | 'color' | 'workdir'>>;

/**
 * `mainThreadId` may name a conversation that was deleted, so check `sessions.has` before reading
 * from it.
 */
export type Persona = NewPersona & {
  id: string;
  isDefault: boolean;
  mainThreadId: string;
  /** The previous main conversations, the oldest first. */
  earlier?: string[];
  createdAt: string;
};

/** The machine's agent personas. Each has a main conversation; its other conversations are its threads. */
export class Personas {
  constructor(
    private readonly store: RecordStore,
    private readonly sessions: SessionBook,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
    private readonly cards: Pick<Cards, 'pending'>,
    private readonly home: string,
    /** The folder of a persona that has none of its own. */
    private readonly defaultPath: string,
    beginning: Beginning,
  ) {
    seedPersonas(store, sessions, home, clock.now(), beginning, (persona) => {
      // A persona that already has a record keeps it, even if the seeding runs.
      if (!store.get(KEY_PREFIX + persona.id)) this.#save(persona);
    });
  }

  list() {
    return this.#all().map((persona) => this.#view(persona));
  }

  /** A persona whose main conversation was deleted gets a new one. */
  open(id: string) {
    const persona = this.#find(id);
    if (this.sessions.has(persona.mainThreadId)) return this.#view(persona);
    // The old main conversation is gone, so `#choices` finds nothing to carry over. The new one
    // takes just the persona's folder and name.
    const mainThreadId = this.#startConversation(persona, persona.workdir, persona.name);
    const opened = { ...persona, mainThreadId };
    this.#save(opened);
    this.events.personaChanged(id);
    return this.#view(opened);
  }

  create(persona: NewPersona) {
    this.#expectFreeName(persona.name);
    const id = randomUUID();
    const createdAt = new Date(this.clock.now()).toISOString();
    // The record must be stored before `open` can find it. `open` then starts the main
    // conversation and saves the record again with its id.
    this.#save({ ...persona, id, isDefault: false, mainThreadId: '', createdAt });
    return this.open(id);
  }

  update(id: string, change: PersonaChange) {
    const persona = this.#find(id);
    // The persona's own name is let through. Otherwise a change that repeats it, perhaps along
    // with a new colour, would be refused as taken.
    if (change.name !== undefined && change.name !== persona.name) this.#expectFreeName(change.name);
    const updated = { ...persona, ...change };
    this.#save(updated);
    const { name, workdir } = change;
    // Just the current main conversation follows the change. Threads and earlier main
    // conversations keep their names and folders.
    if (this.sessions.has(persona.mainThreadId)) {
      // The agent goes on working in the new folder.
      this.sessions.changeMetadata(persona.mainThreadId, {
        ...(name && { name }),
        ...(workdir && { path: workdir }),
      });
    }
    this.events.personaChanged(id);
    return this.#view(updated);
  }

  /** Returns the persona's conversations, which the caller must end and archive. */
  delete(id: string): string[] {
    if (this.#find(id).isDefault) throw new OperationError('wobba_delete_default');
    this.store.delete(KEY_PREFIX + id);
    this.events.personaChanged(id, { deleted: true });
    // This works after the record is deleted because it goes by the `wobbaId` in the
    // conversations. The list includes the main ones as well as the threads, but none that are
    // archived already.
    return this.#conversationsOf(id).map(({ view }) => view.id);
  }

  /** Starts a new main conversation, which knows nothing of the previous one. */
  startFresh(mainThreadId: string) {
    // Accepts just a current main conversation. The id of a thread or of an earlier main
    // conversation ends in the error.
    const persona = this.#all().find((other) => other.mainThreadId === mainThreadId);
    if (!persona) throw new OperationError('wobba not found');
    const { id, workdir, name, earlier = [] } = persona;
    // A conversation without rows is already fresh, so it is kept and the chain doesn't grow.
    if (this.sessions.transcript(mainThreadId).count === 0) {
      return { outcome: 'empty', sessionId: mainThreadId };
    }
    // `persona` still names the old main conversation here, so its model, effort and permission
    // mode carry over.
    const sessionId = this.#startConversation(persona, workdir, name);
    // With `earlier` as `['a']`, the current one `b` and the new one `c`, the persona stores
    // `['a', 'b']` and the new conversation's metadata gets `['a', 'b', 'c']`.
    const chain = [...earlier, mainThreadId];
    this.sessions.changeMetadata(mainThreadId, { continuedByKind: 'fresh' });
    this.sessions.changeMetadata(sessionId, { continuationChain: [...chain, sessionId] });
    this.#save({ ...persona, mainThreadId: sessionId, earlier: chain });
    this.events.personaChanged(id);
    return { outcome: 'started', sessionId };
  }

  /** Returns the new thread's id. */
  startThread(id: string, path?: string, name?: string): string {
    return this.#startConversation(this.#find(id), path, name);
  }

  /** The persona to which a conversation belongs. The default persona gets all that belong to none. */
  ownerOf(sessionId: string): string {
    const { wobbaId } = this.sessions.view(sessionId).metadata;
    // An id whose persona has been deleted counts as none, so such conversations fall to the
    // default persona.
    return wobbaId && this.store.get(KEY_PREFIX + wobbaId) ? wobbaId : DEFAULT_PERSONA_ID;
  }

  /** The main conversation of the persona to which a conversation belongs. Null when it belongs to none. */
  mainThreadOf(sessionId: string): string | null {
    // Looking through the personas first finds a main conversation even when its metadata names no
    // persona.
    if (this.#all().some(({ mainThreadId }) => mainThreadId === sessionId)) return sessionId;
    const { wobbaId } = this.sessions.view(sessionId).metadata;
    return (wobbaId && this.store.get<Persona>(KEY_PREFIX + wobbaId)?.mainThreadId) || null;
  }

  /** The pinned ones come first. */
  threads(id: string) {
    const main = this.#mainConversations(id);
    // Sorting is stable, so within the pinned and the other threads the order of the session book
    // remains.
    const rank = ({ view }: SessionRecord) => (view.metadata.pinned ? 0 : 1);
    return this.#conversationsOf(id)
      .filter(({ view }) => !main.includes(view.id))
      .sort((a, b) => rank(a) - rank(b))
      .map((record) => {
        const { id: threadId, metadata, createdAt, lastMessagePreview } = record.view;
        return {
          threadId,
          status: this.#statusOf(record),
          title: metadata.name,
          agentId: metadata.vendor,
          createdAt,
          summary: lastMessagePreview?.text ?? null,
          groupId: null,
          workdir: metadata.path,
          workdirExists: existsSync(metadata.path),
        };
      });
  }

  /** The folders of the home directory in which the persona itself has edited files. */
  touchedWorkspaces(id: string) {
    const touched = new Map<string, { lastFile: string; touchCount: number; lastTouchedAtMs: number }>();
    // The main conversations come oldest first, so the last edit read for a folder supplies
    // `lastFile` and the time, while the count adds up over all of them.
    for (const sessionId of this.#mainConversations(id)) {
      if (!this.sessions.has(sessionId)) continue;
      const transcript = this.sessions.transcript(sessionId);
      for (let index = 0; index < transcript.count; index += 1) {
        const row = transcript.at(index);
        const file = row && editedFile(row);
        // For `recipe-book/beans.md` below the home directory, `folder` is `recipe-book` and
        // `inside` is `['beans.md']`. A file directly in the home directory leaves `inside` empty,
        // and one outside it starts with `..`; both are skipped, as are rows without an edit.
        const [folder = '', ...inside] = file ? relative(this.home, file).split(sep) : [];
        if (!row || folder === '..' || inside.length === 0) continue;
        const repoRoot = join(this.home, folder);
        touched.set(repoRoot, {
          lastFile: inside.join('/'),
          touchCount: (touched.get(repoRoot)?.touchCount ?? 0) + 1,
          lastTouchedAtMs: row.createdAt,
        });
      }
    }
    return [...touched].map(([repoRoot, touch]) => ({ repoRoot, ...touch, exists: existsSync(repoRoot) }));
  }

  /**
   * The order decides when several states hold. A thread that needs an answer shows `waiting` even
   * while `thinking` is set, and a stopped one shows `stopped` even if its last turn failed.
   */
  #statusOf({ view, wasStopped }: SessionRecord) {
    const { agentState, thinking, lastTurnError } = view;
    const waits = this.cards.pending().some(({ sessionId }) => sessionId === view.id);
    if (waits || Object.keys(agentState.requests).length > 0) return 'waiting';
    if (thinking) return 'running';
    if (wasStopped) return 'stopped';
    return lastTurnError ? 'failed' : 'done';
  }

  #conversationsOf(id: string): SessionRecord[] {
    return this.sessions
      .records()
      .filter(({ view }) => view.metadata.wobbaId === id && !view.projection.visibility.archived);
  }

  /**
   * Throws for an unknown persona, and so do `threads` and `touchedWorkspaces`, which start here.
   */
  #mainConversations(id: string): string[] {
    const { mainThreadId, earlier = [] } = this.#find(id);
    return [...earlier, mainThreadId];
  }

  /**
   * Compares names exactly, so `clover` is free while `Clover` is taken.
   */
  #expectFreeName(name: string): void {
    if (this.#all().some((persona) => persona.name === name)) throw new OperationError('the name is taken');
  }

  #save(persona: Persona): void {
    this.store.set(KEY_PREFIX + persona.id, persona);
  }

  #startConversation(persona: Persona, path = this.defaultPath, name?: string): string {
    const { profileId, reasoningEffort, permissionMode } = this.#choices(persona);
    const choices = { modelId: profileId, runtimeEffort: reasoningEffort, permissionMode };
    const { id } = this.sessions.create({ path, name, ...choices });
    // Without this link the conversation would be missing from the persona's threads, and
    // `ownerOf` would give it to the default persona.
    this.sessions.changeMetadata(id, { wobbaId: persona.id });
    return id;
  }

  /** The settings of new conversations: those that were last chosen in the main one. */
  #choices({ mainThreadId }: Persona) {
    if (!this.sessions.has(mainThreadId)) return {};
    const { metadata, runtimeEffort, permissionMode } = this.sessions.view(mainThreadId);
    return { profileId: metadata.modelId, reasoningEffort: runtimeEffort, permissionMode };
  }

  #all(): Persona[] {
    return this.store.entries<Persona>(KEY_PREFIX).map(([, persona]) => persona);
  }

  #find(id: string): Persona {
    const persona = this.store.get<Persona>(KEY_PREFIX + id);
    if (!persona) throw new OperationError('wobba not found');
    return persona;
  }

  /**
   * `earlier` is left out of the result and appears as part of `continuationChain`, which ends
   * with the current conversation.
   */
  #view({ earlier = [], ...persona }: Persona) {
    const { mainThreadId } = persona;
    // False when the main conversation is gone, and spreading a false value adds no property.
    const preview = this.sessions.has(mainThreadId) && this.sessions.view(mainThreadId).lastMessagePreview;
    return {
      ...persona,
      ...this.#choices(persona),
      continuationChain: [...earlier, mainThreadId],
      ...(preview && { lastMessagePreview: preview }),
    };
  }
}
