import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../contract';
import type { Clock } from './clock';
import type { MachineEvents } from './events';
import { WELCOME_SESSION_ID } from './seed';
import type { SessionView } from './sessionRecord';
import type { SessionBook } from './sessions';

export const DEFAULT_PERSONA_ID = 'default';

const KEY_PREFIX = 'machine/persona/';

export type NewPersona = {
  name: string;
  color: string;
  memoryMode: 'shared' | 'independent';
  workdir?: string;
};

type Persona = NewPersona & {
  id: string;
  isDefault: boolean;
  mainThreadId: string;
  /** Its main conversations before that one, the oldest first. */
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
    /** Where a persona without a folder of its own works. */
    private readonly defaultPath: string,
  ) {
    if (store.get(KEY_PREFIX + DEFAULT_PERSONA_ID)) return;
    this.#add(DEFAULT_PERSONA_ID, WELCOME_SESSION_ID, {
      name: 'Wobba',
      color: '#5B8DEF',
      memoryMode: 'shared',
    });
  }

  list() {
    return this.#all().map((persona) => this.#view(persona));
  }

  /** A persona whose main conversation was deleted gets a new one. */
  open(id: string) {
    const persona = this.#find(id);
    if (this.sessions.has(persona.mainThreadId)) return this.#view(persona);
    const mainThreadId = this.#startConversation(id, persona.workdir, persona.name);
    const opened = { ...persona, mainThreadId };
    this.store.set(KEY_PREFIX + id, opened);
    this.events.personaChanged(id);
    return this.#view(opened);
  }

  create(persona: NewPersona) {
    if (this.list().some(({ name }) => name === persona.name)) throw new OperationError('the name is taken');
    const id = randomUUID();
    this.#add(id, '', persona);
    return this.open(id);
  }

  /** Goes on in a new main conversation that knows nothing of the one before. */
  startFresh(mainThreadId: string) {
    const persona = this.#all().find((other) => other.mainThreadId === mainThreadId);
    if (!persona) throw new OperationError('wobba not found');
    const { id, workdir, name, earlier = [] } = persona;
    if (this.sessions.transcript(mainThreadId).count === 0) {
      return { outcome: 'empty', sessionId: mainThreadId };
    }
    const sessionId = this.#startConversation(id, workdir, name);
    const chain = [...earlier, mainThreadId];
    this.sessions.changeMetadata(mainThreadId, { continuedByKind: 'fresh' });
    this.sessions.changeMetadata(sessionId, { continuationChain: [...chain, sessionId] });
    this.store.set(KEY_PREFIX + id, { ...persona, mainThreadId: sessionId, earlier: chain });
    this.events.personaChanged(id);
    return { outcome: 'started', sessionId };
  }

  /** Gives the new thread's id. */
  startThread(id: string, path?: string, name?: string): string {
    return this.#startConversation(this.#find(id).id, path, name);
  }

  /** The persona to which a conversation belongs; any other conversation is the default persona's. */
  ownerOf(sessionId: string): string {
    return this.list().find(({ mainThreadId }) => mainThreadId === sessionId)?.id ?? DEFAULT_PERSONA_ID;
  }

  threads(id: string) {
    const { mainThreadId, earlier = [] } = this.#find(id);
    const own = [...earlier, mainThreadId];
    return this.sessions
      .views({ archived: false })
      .filter((view) => view.metadata.wobbaId === id && !own.includes(view.id))
      .map((view) => ({
        threadId: view.id,
        status: threadStatus(view),
        title: view.metadata.name,
        agentId: view.metadata.vendor,
        createdAt: view.createdAt,
        summary: view.lastMessagePreview?.text ?? null,
        groupId: null,
        workdir: view.metadata.path,
      }));
  }

  #add(id: string, mainThreadId: string, persona: NewPersona): void {
    const createdAt = new Date(this.clock.now()).toISOString();
    const isDefault = id === DEFAULT_PERSONA_ID;
    this.store.set(KEY_PREFIX + id, { ...persona, id, isDefault, mainThreadId, createdAt });
  }

  #startConversation(wobbaId: string, path = this.defaultPath, name?: string): string {
    const { id } = this.sessions.create({ path, name });
    this.sessions.changeMetadata(id, { wobbaId });
    return id;
  }

  #all(): Persona[] {
    return this.store.entries<Persona>(KEY_PREFIX).map(([, persona]) => persona);
  }

  #find(id: string): Persona {
    const persona = this.store.get<Persona>(KEY_PREFIX + id);
    if (!persona) throw new OperationError('wobba not found');
    return persona;
  }

  #view({ earlier = [], ...persona }: Persona) {
    const { mainThreadId } = persona;
    const preview = this.sessions.has(mainThreadId) && this.sessions.view(mainThreadId).lastMessagePreview;
    return {
      ...persona,
      continuationChain: [...earlier, mainThreadId],
      ...(preview && { lastMessagePreview: preview }),
    };
  }
}

function threadStatus({ agentState, thinking, lastTurnError }: SessionView) {
  if (Object.keys(agentState.requests).length > 0) return 'waiting';
  if (thinking) return 'running';
  return lastTurnError ? 'failed' : 'done';
}
