/**
 * The machine's connectors: accounts on other platforms, whose messages reach the conversation in which each is
 * mounted. The conversations store which connectors are mounted in them. The notice board belongs to a plugin, and
 * comes and goes with it.
 */
import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../contract';
import type { Clock } from './clock';
import type { HostPlugins } from './hostPlugins';
import { MAIL } from './mailbox';
import type { SessionRecord } from './sessionRecord';
import type { SessionBook } from './sessions';

type GroupRules = { tier: string; focus: string };

/**
 * Stored as one record for each connector, under KEY_PREFIX and its id. Where it is mounted is not
 * part of it.
 */
type Connector = {
  id: string;
  templateId: string;
  displayName: string;
  /** The account's id on its platform. */
  externalId: string;
  /**
   * In milliseconds, like updatedAt and refused.at. list and statuses convert what they give out
   * to whole seconds.
   */
  createdAt: number;
  /**
   * Serves as a version: clients send it back, and rename and delete go ahead only if it still
   * matches.
   */
  updatedAt: number;
  isPaused?: boolean;
  /**
   * Messages that came while it was mounted nowhere. The next mount clears this.
   */
  refused?: { count: number; at: number };
  groups?: GroupRules;
  /**
   * The counts hold only for this day. Readers must compare the day first, as nothing resets them
   * at midnight.
   */
  today?: { day: string; received: number; woken: number };
};

/** A message that the connectors of one platform receive, and the agent's answer to it. */
type Incoming = { payload: unknown; answer: string };

const PLUGIN = 'connectors';
/** This plugin signs in to its accounts itself. */
const MAIL_PLUGIN = 'mail-accounts';
/**
 * Ties the template, its entry in INCOMING and the check for group support in rooms together.
 */
const CHAT = 'team-chat';

/**
 * The order of this array becomes displayOrder: email 0, team chat 1, doorbell 2. A new template
 * also needs an entry in INCOMING under its templateId, or receive throws for its connectors.
 */
export const TEMPLATES = [
  {
    templateId: 'email',
    pluginId: MAIL_PLUGIN,
    driver: 'email',
    displayName: 'Email',
    displayNameLocalized: {
      de: 'E-Mail',
      es: 'Correo',
      fr: 'E-mail',
      it: 'Email',
      ja: 'メール',
      ko: '이메일',
      pt: 'E-mail',
      ru: 'Почта',
      'zh-Hans': '邮箱',
      'zh-Hant': '電子郵件',
    },
    identityKind: 'account',
    accountLabel: 'Mail account',
    icon: 'mail-outline',
    color: '#0EA5E9',
  },
  {
    templateId: CHAT,
    pluginId: PLUGIN,
    driver: CHAT,
    displayName: 'Team chat',
    displayNameLocalized: {
      de: 'Teamchat',
      es: 'Chat de equipo',
      fr: 'Chat d’équipe',
      it: 'Chat del team',
      ja: 'チームチャット',
      ko: '팀 채팅',
      pt: 'Chat da equipe',
      ru: 'Чат команды',
      'zh-Hans': '团队聊天',
      'zh-Hant': '團隊聊天',
    },
    identityKind: 'bot',
    icon: 'chatbubbles-outline',
    color: '#8B5CF6',
  },
  {
    templateId: 'doorbell',
    pluginId: PLUGIN,
    driver: 'doorbell',
    displayName: 'Doorbell',
    displayNameLocalized: {
      de: 'Türklingel',
      es: 'Timbre',
      fr: 'Sonnette',
      it: 'Campanello',
      ja: 'ドアベル',
      ko: '초인종',
      pt: 'Campainha',
      ru: 'Дверной звонок',
      'zh-Hans': '门铃',
      'zh-Hant': '門鈴',
    },
    identityKind: 'account',
    accountLabel: 'Account of the doorbell',
    icon: 'notifications-outline',
    color: '#F97316',
  },
].map((template, displayOrder) => ({ ...template, displayOrder }));

/**
 * Keyed by templateId, so all connectors of one template receive the same message.
 */
const INCOMING: Record<string, Incoming> = {
  email: { payload: MAIL, answer: 'The seeds are on their way. Nothing to do for you.' },
  [CHAT]: {
    payload: { channel: 'garden', senderNick: 'Ash', text: 'Who has the long ladder?' },
    answer: 'Ash asks for the ladder. It stands behind the shed.',
  },
  doorbell: {
    payload: { from: 'Garden gate', text: 'Somebody rang and left a parcel.' },
    answer: 'There is a parcel at the garden gate. I would fetch it before it rains.',
  },
};

/** A connector that its plugin declares. It is connected together with the plugin's account. */
const BOARD = { id: 'neighbours-board', pluginId: 'neighbours', displayName: 'Notice board' };
/**
 * Kept apart from INCOMING because the board has no stored record, and so no templateId to look
 * up.
 */
const BOARD_NEWS: Incoming = {
  payload: { author: 'Juniper', text: 'Too many courgettes. Help yourselves!' },
  answer: 'Juniper gives courgettes away. Shall I make a plan for soup?',
};

/**
 * Months count from zero, so this is 14 March 2026, 08:20 UTC.
 */
const SEED_AT = Date.UTC(2026, 2, 14, 8, 20);
const SEEDS: Connector[] = [
  { id: 'work-email', templateId: 'email', displayName: 'Work email', externalId: 'you@garden.example' },
  { id: 'garden-chat', templateId: CHAT, displayName: 'Garden chat', externalId: 'gardener-bot' },
].map((seed) => ({ ...seed, createdAt: SEED_AT, updatedAt: SEED_AT }));

/** The garden chat is mounted in this conversation from the start. */
const CLOVER_SESSION_ID = 'clover-main';

const SEEDED_KEY = 'machine/connectors-are-seeded';
const PAUSED_BOARD_KEY = 'machine/notice-board-is-paused';
/**
 * The slash at the end matters: without it, the prefix would also match SEEDED_KEY, and #all would
 * take that flag for a connector.
 */
const KEY_PREFIX = 'machine/connector/';
const SECOND_MS = 1000;

/**
 * The conversation's metadata is the only place that records a mount. Everything else about mounts
 * is derived from it.
 */
const mountedIn = ({ view }: SessionRecord) => view.metadata.dutySources ?? [];

/**
 * Joins three sources: connector records in the store, mounts in the conversations' metadata, and
 * the board, which exists only through its plugin and a paused flag. #find knows only stored
 * records and throws for the board, so methods that support the board check for its id before they
 * call it.
 */
export class Connectors {
  constructor(
    private readonly store: RecordStore,
    private readonly sessions: SessionBook,
    private readonly plugins: HostPlugins,
    private readonly clock: Clock,
  ) {
    // Seeds once for each store. Otherwise a deleted seed would return at the next start.
    if (store.get(SEEDED_KEY)) return;
    store.set(SEEDED_KEY, true);
    for (const seed of SEEDS) this.#save(seed);
    // Has to follow the saving of the seeds, because mount refuses a source that it does not know.
    if (sessions.has(CLOVER_SESSION_ID)) this.mount('garden-chat', CLOVER_SESSION_ID);
  }

  /**
   * Leaves the board out, as it has no record. ids and statuses include it.
   */
  list() {
    return this.#all().map(({ id, templateId, displayName, externalId, createdAt }) => ({
      id,
      kind: templateId,
      pluginId: TEMPLATES.find((template) => template.templateId === templateId)?.pluginId,
      templateId,
      displayName,
      externalId,
      createdAt: Math.floor(createdAt / SECOND_MS),
    }));
  }

  /**
   * The fields about refused messages are absent, not zero, while nothing was refused since the
   * last mount.
   */
  statuses() {
    const own = this.#all().map(({ id, isPaused, refused }) => ({
      source: id,
      state: isPaused ? 'paused' : 'receiving',
      ...(refused && {
        unboundRejectedEvents: refused.count,
        lastUnboundRejectAt: Math.floor(refused.at / SECOND_MS),
      }),
    }));
    return this.#hasBoard() ? [...own, { source: BOARD.id, state: this.#boardState() }] : own;
  }

  /**
   * The name is undefined for a source that a conversation still lists but that is gone, such as
   * the board after its plugin was disabled.
   */
  mounts() {
    return this.sessions.records().flatMap((record) =>
      mountedIn(record).map((source) => ({
        source,
        sessionId: record.view.id,
        displayName: this.#has(source) ? this.nameOf(source) : undefined,
      })),
    );
  }

  ids(): string[] {
    return this.statuses().map(({ source }) => source);
  }

  nameOf(source: string): string {
    return source === BOARD.id ? BOARD.displayName : this.#find(source).displayName;
  }

  /** Connects an account without mounting it. */
  connect(templateId: string): string {
    const template = TEMPLATES.find((other) => other.templateId === templateId);
    if (!template) throw new OperationError(`There is no connector ${templateId}.`);
    const names = new Set(this.#all().map(({ displayName }) => displayName));
    let displayName = `My ${template.displayName.toLowerCase()}`;
    // Looks for a free name by counting up from 2: "My doorbell", then "My doorbell 2", then "My
    // doorbell 3". A gap left by a deleted connector is filled again.
    for (let count = 2; names.has(displayName); count++) {
      displayName = `My ${template.displayName.toLowerCase()} ${count}`;
    }
    const now = this.clock.now();
    // The random part keeps ids apart even when a name is used again after a deletion.
    const id = `${templateId}-${randomUUID().slice(0, 8)}`;
    this.#save({
      id,
      templateId,
      displayName,
      externalId: `${displayName.toLowerCase().replaceAll(' ', '.')}@garden.example`,
      createdAt: now,
      updatedAt: now,
    });
    return id;
  }

  /** Connects the notice board, together with its plugin. */
  connectBoard(): string {
    this.plugins.change(BOARD.pluginId, { connected: true, enabled: true });
    // A pause from an earlier connection would otherwise still hold.
    this.store.delete(PAUSED_BOARD_KEY);
    return BOARD.id;
  }

  /**
   * While its plugin is off, the board takes the second path and fails in #find like an unknown
   * source. For stored connectors a pause moves updatedAt on, so a client must read the state
   * again before it renames or deletes.
   */
  pause(source: string, isPaused: boolean): void {
    if (source === BOARD.id && this.#hasBoard()) this.store.set(PAUSED_BOARD_KEY, isPaused);
    else this.#change(source, { isPaused });
  }

  /** A source delivers into one conversation at a time. */
  mount(source: string, sessionId: string): void {
    if (!this.#has(source)) throw new OperationError(`There is no connector ${source}.`);
    // Leaves the source itself out, so that mounting it again in the same conversation does not
    // list it twice.
    const others = mountedIn(this.sessions.record(sessionId)).filter((id) => id !== source);
    // Has to come before the new mount is written, since it removes the source from every
    // conversation, the target included.
    this.unmount(source);
    this.sessions.changeMetadata(sessionId, { dutySources: [...others, source] });
    this.#label(source, sessionId);
    // Saved without #change, so that mounting leaves updatedAt alone. A client notices a move
    // through expectedSessionId instead.
    if (source !== BOARD.id) this.#save({ ...this.#find(source), refused: undefined });
  }

  /**
   * Removes the mount only. The label stays in the metadata, where rename keeps it up to date.
   */
  unmount(source: string): void {
    for (const record of this.sessions.records()) {
      const mounted = mountedIn(record);
      if (!mounted.includes(source)) continue;
      this.sessions.changeMetadata(record.view.id, { dutySources: mounted.filter((id) => id !== source) });
    }
  }

  /**
   * Simulates an incoming message. It is refused while the source is mounted nowhere, and ignored while the source is
   * paused.
   */
  receive(source: string): { sessionId: string; place: string; text: string } | 'refused' | 'paused' {
    // A source without a status ends here too, so the lookups below only meet sources that exist.
    if (this.statuses().find((status) => status.source === source)?.state !== 'receiving') return 'paused';
    const sessionId = this.mounts().find((mount) => mount.source === source)?.sessionId;
    // Counts before the refusal, so that refused messages are recorded as well. The board has no
    // record to count in.
    if (source !== BOARD.id) this.#count(source, !!sessionId);
    if (!sessionId) return 'refused';
    const payload = JSON.stringify(this.#incoming(source).payload);
    const text = `New from ${this.nameOf(source)}.\n\n<external-source-event source="${source}">${payload}</external-source-event>`;
    return { sessionId, place: this.sessions.view(sessionId).metadata.name, text };
  }

  /** The agent's answer to a message from this source. */
  answerTo(source: string): string {
    // The source can vanish between the message and its answer, so this falls back to a sentence
    // where #incoming would throw.
    return this.#has(source)
      ? this.#incoming(source).answer
      : 'Something came in, but I no longer know from where.';
  }

  rooms(source: string) {
    const { templateId, groups, today } = this.#find(source);
    const { tier = 'mention', focus = '' } = groups ?? {};
    // Only "smart" captures everything and lets a decision route it. Any other tier captures
    // mentions and routes them directly.
    const isSmart = tier === 'smart';
    // Counts of an earlier day read as zero here, without being written back.
    const { received = 0, woken = 0 } = today?.day === this.#day() ? today : {};
    return {
      fullGroupSupported: templateId === CHAT,
      decisionModelReady: true,
      rooms: [
        {
          routeKey: '*',
          capture: isSmart ? 'all' : 'mention',
          route: isSmart ? 'decision' : 'direct',
          tier,
          focus,
          smartToday: { received, woken, noted: 0, ignored: 0, unavailable: 0 },
        },
      ],
    };
  }

  setGroups(source: string, groups: { tier: string; focus?: string }): void {
    const { focus = '' } = this.#find(source).groups ?? {};
    // A focus that the caller leaves out keeps its stored value: with "ladders" stored, setting
    // only the tier to "smart" keeps "ladders".
    this.#change(source, { groups: { focus, ...groups } });
  }

  /** What clients show before they rename or delete the connector. */
  state(source: string) {
    // Throws for the board, so what builds on this, such as delete, works for stored connectors
    // only.
    const { displayName, externalId, templateId, updatedAt, isPaused } = this.#find(source);
    return {
      source,
      displayName,
      externalId,
      platform: templateId,
      updatedAt,
      sessionId: this.mounts().find((mount) => mount.source === source)?.sessionId ?? null,
      listenerState: isPaused ? 'paused' : 'receiving',
      credentialConfigured: true,
      canDelete: true,
      cloudOwnership: null,
    };
  }

  rename(source: string, displayName: string, expectedUpdatedAt: number): void {
    this.#expectUnchanged(source, expectedUpdatedAt);
    this.#change(source, { displayName });
    // Runs after the change, because #label reads the new name from the store. It reaches each
    // conversation that has a label for the source, even if it is no longer mounted there.
    for (const { view } of this.sessions.records()) {
      if (view.metadata.dutySourceLabels?.[source]) this.#label(source, view.id);
    }
  }

  delete(source: string, expectedUpdatedAt: number, expectedSessionId: string | undefined): void {
    this.#expectUnchanged(source, expectedUpdatedAt);
    // Null becomes undefined so that leaving out the id means "mounted nowhere". If it is mounted
    // in s1 and the client sends nothing, or s2, the deletion fails.
    if ((this.state(source).sessionId ?? undefined) !== expectedSessionId) {
      throw new OperationError('The connector was mounted elsewhere in the meantime.');
    }
    // Unmounted first, so that no conversation lists a connector whose record is gone.
    this.unmount(source);
    this.store.delete(KEY_PREFIX + source);
  }

  #label(source: string, sessionId: string): void {
    const { dutySourceLabels } = this.sessions.view(sessionId).metadata;
    this.sessions.changeMetadata(sessionId, {
      dutySourceLabels: { ...dutySourceLabels, [source]: { instanceName: this.nameOf(source) } },
    });
  }

  #all(): Connector[] {
    // The two seeds share one creation time. The sort is stable, so they keep the order in which
    // the store returns them.
    return this.store
      .entries<Connector>(KEY_PREFIX)
      .map(([, connector]) => connector)
      .sort((a, b) => a.createdAt - b.createdAt);
  }

  #has(source: string): boolean {
    return this.ids().includes(source);
  }

  #find(source: string): Connector {
    const connector = this.store.get<Connector>(KEY_PREFIX + source);
    if (!connector) throw new OperationError(`There is no connector ${source}.`);
    return connector;
  }

  #save(connector: Connector): void {
    this.store.set(KEY_PREFIX + connector.id, connector);
  }

  /** By the time of the last change, clients know whether they have seen the newest state. */
  #change(source: string, change: Partial<Connector>): void {
    const connector = this.#find(source);
    // Grows with each change, even if the clock stands still or goes back: with 5000 stored and
    // the clock at 4000 or 5000, the result is 5001. Two states therefore never share a value.
    const updatedAt = Math.max(this.clock.now(), connector.updatedAt + 1);
    this.#save({ ...connector, ...change, updatedAt });
  }

  #expectUnchanged(source: string, updatedAt: number): void {
    if (this.#find(source).updatedAt !== updatedAt) {
      throw new OperationError('The connector has changed in the meantime.');
    }
  }

  /**
   * Saves without touching updatedAt, so that an incoming message does not make a client's pending
   * rename or delete fail.
   */
  #count(source: string, isMounted: boolean): void {
    const connector = this.#find(source);
    const [now, day] = [this.clock.now(), this.#day()];
    const { refused = { count: 0 }, today } = connector;
    // The first message of a new day starts again from zero, so it is stored as 1. The refused
    // count runs on over days.
    const { received, woken } = today?.day === day ? today : { received: 0, woken: 0 };
    this.#save(
      isMounted
        ? { ...connector, today: { day, received: received + 1, woken: woken + 1 } }
        : { ...connector, refused: { count: refused.count + 1, at: now } },
    );
  }

  #day(): string {
    // The date in the machine's own time zone, such as "Sat Mar 14 2026", so the counts start anew
    // at local midnight.
    return new Date(this.clock.now()).toDateString();
  }

  #incoming(source: string): Incoming {
    if (source === BOARD.id) return BOARD_NEWS;
    const incoming = INCOMING[this.#find(source).templateId];
    if (!incoming) throw new OperationError(`Nothing ever comes from ${source}.`);
    return incoming;
  }

  #hasBoard(): boolean {
    const { connected, enabled } = this.plugins.find(BOARD.pluginId);
    return connected && enabled;
  }

  #boardState(): string {
    // No stored flag means that the board was never paused, or was connected anew since.
    return this.store.get<boolean>(PAUSED_BOARD_KEY) ? 'paused' : 'receiving';
  }
}
