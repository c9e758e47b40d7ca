import { randomUUID } from 'node:crypto';
import { statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SwitchLaptop, WriteAccountValues } from '../../contract';
import type { AgentDefinition, AgentDefinitions } from '../agentDefinitions';
import type { AgentSetup, ControlOutcome } from '../agentSetup';
import type { BrowserPanes } from '../browserPanes';
import type { CardAnswer, CardKind, CardRequest, Cards } from '../cards';
import type { Clock } from '../clock';
import type { Commands } from '../commands';
import type { Connectors } from '../connectors';
import type { Disk } from '../disk';
import type { MachineEvents } from '../events';
import type { Memory } from '../memory/memory';
import type { UserMessage } from '../messages';
import { type Permissions, permissionRule } from '../permissions';
import type { Personas } from '../personas';
import type { QuestionItem, QuestionOutcome, Questions } from '../questions';
import { withReaction } from '../reactions';
import type { SecretOutcome, SecretPrompts, SecretRequest } from '../secretPrompts';
import type { Artifact, PlanItem } from '../sessionRecord';
import type { SessionBook } from '../sessions';
import type { Skills } from '../skills';
import type { BackgroundWork } from '../tasks/background';
import type { Flow, FlowNode, Flows } from '../tasks/flows';
import type { Ideas, NewIdea } from '../tasks/ideas';
import type { NewTask, Schedules } from '../tasks/schedules';
import type { Todo, WorkPlans } from '../tasks/workPlans';
import { agentRecord, type StreamItem } from '../transcript/rows';
import type { UsageLog } from '../usage';
import type { Vault } from '../vault';

/** What the steps of a turn know of it. */
export type Turn = {
  id: string;
  sessionId: string;
  signal: AbortSignal;
  /** Messages that no step has taken up yet. The user may add some while the turn runs. */
  pendingMessages: UserMessage[];
  stop(): void;
  /** The main conversation of the persona to which the session belongs. */
  personaThreadId: string | null;
  /** Starts a thread, whose answer comes back as a report; returns the thread's id. */
  dispatch(title: string, task: string): string;
  /** Wakes the agent of another conversation with a message from outside. */
  deliver(sessionId: string, text: string): void;
};

export type StepParts = {
  sessions: SessionBook;
  browser: BrowserPanes;
  setup: AgentSetup;
  definitions: AgentDefinitions;
  permissions: Permissions;
  questions: Questions;
  cards: Cards;
  personas: Personas;
  commands: Commands;
  background: BackgroundWork;
  plans: WorkPlans;
  disk: Disk;
  skills: Skills;
  flows: Flows;
  ideas: Ideas;
  memory: Memory;
  schedules: Schedules;
  usage: UsageLog;
  events: MachineEvents;
  clock: Clock;
  vault: Vault;
  secrets: SecretPrompts;
  connectors: Connectors;
  switchLaptop?: SwitchLaptop;
  writeAccountValues?: WriteAccountValues;
};

export class TurnStopped extends Error {
  override name = 'TurnStopped';
}

/** The agent is not allowed to do what it was about to do, and says so. */
export class ActionBlocked extends Error {
  override name = 'ActionBlocked';
}

/** Ends a turn with an error that the user sees. */
export class AgentFailure extends Error {
  override name = 'AgentFailure';
  constructor(
    message: string,
    readonly recoverable = false,
  ) {
    super(message);
  }
}

export type ToolOutcome = {
  output: unknown;
  isError?: boolean;
  /** Set when the user refused, with the reason if there is one. */
  denied?: string;
};

export type RunningCall = {
  id: string;
  /** The input, with the changes that the user made while allowing the call. */
  input: unknown;
  signal: AbortSignal;
  /** Merges new fields into the call's input on screen, such as the output so far. */
  update(patch: Record<string, unknown>): void;
};

/**
 * When a call needs the user's permission: never, unless the permission mode allows edits, unless the same call was
 * allowed for this conversation before, or each time.
 */
export type Consent = 'none' | 'for-edits' | 'once' | 'each-time';

export type Pace = { everyMs: number; chars: number };
export const PACES = {
  slow: { everyMs: 120, chars: 8 },
  normal: { everyMs: 25, chars: 12 },
  fast: { everyMs: 5, chars: 40 },
} satisfies Record<string, Pace>;

const STEP_MS = 400;
const LONG_CALL = { input: 2000, output: 900, cacheRead: 120_000, cacheCreation: 4000 };
const PROJECT_PROMPT_MAX_BYTES = 65_536;

/** The tool whose call raises the card. A card that asks for permission waits in place of the call itself. */
const CARD_TOOLS: Record<CardKind, string> = {
  question: 'decision',
  permission: 'decision',
  suggestion: 'decision',
  confirm: 'confirm_action',
  secret: 'request_secret',
  handoff: 'request_handoff',
};

/** Everything the agent can do in a turn: each step is streamed while it happens and stored when it is done. */
export class AgentSteps {
  pace: Pace = PACES.normal;
  /** Whether to ask for permission only after the call has been on screen for a moment. */
  asksLate = false;

  constructor(
    private readonly parts: StepParts,
    readonly turn: Turn,
    /** The id of the call whose sub-agent runs these steps, if any. */
    private readonly taskCallId: string | null = null,
  ) {}

  get workdir(): string {
    return this.parts.sessions.view(this.turn.sessionId).metadata.path;
  }

  get sessionId(): string {
    return this.turn.sessionId;
  }

  get machineId(): string {
    return this.parts.sessions.view(this.turn.sessionId).metadata.machineId;
  }

  get home(): string {
    return this.parts.sessions.view(this.turn.sessionId).metadata.homeDir;
  }

  get #place() {
    return { sessionId: this.turn.sessionId, cwd: this.workdir, home: this.home };
  }

  now(): number {
    return this.parts.clock.now();
  }

  describeSetup(): string {
    return this.parts.setup.describe(this.turn.sessionId);
  }

  /** The agents to which this one may delegate work in this conversation. */
  definedAgents(): AgentDefinition[] {
    return this.parts.definitions.list(this.workdir);
  }

  letClientsChange(outcome: ControlOutcome): void {
    this.parts.setup.setControls(outcome);
  }

  keepTasks(keepsTasks: boolean): void {
    this.parts.setup.keepsTasks = keepsTasks;
  }

  /** Writes a real file into the conversation's folder. */
  async writeFile(name: string, content: string): Promise<void> {
    const path = join(this.workdir, name);
    await this.callTool('Write', { file_path: path, content }, 'none', () => {
      writeFileSync(path, content);
      return { output: `${name} was written.` };
    });
  }

  /** Reports when the file is longer than the part of it that the agent reads. */
  readProjectPrompt(name: string): void {
    const { size } = statSync(join(this.workdir, name));
    if (size > PROJECT_PROMPT_MAX_BYTES) {
      const file = { name, actualBytes: size, limitBytes: PROJECT_PROMPT_MAX_BYTES };
      this.parts.events.projectPromptCut(this.turn.sessionId, this.workdir, [file]);
    }
  }

  /** Works on a page in the conversation's browser, while the user can watch. */
  async browse(page: { url: string; title: string }, work: () => Promise<void>): Promise<void> {
    const { browser } = this.parts;
    const tabId = browser.browse(this.sessionId, page.url, page.title);
    try {
      await work();
    } finally {
      browser.release(this.sessionId, tabId);
    }
  }

  /** Saves a note in the persona's memory, or in the one that all personas share. */
  remember(note: string, isShared: boolean): void {
    const { personas, memory } = this.parts;
    const owner = personas.ownerOf(this.turn.sessionId);
    const workdir = personas.list().find(({ id }) => id === owner)?.workdir;
    memory.note((!isShared && workdir) || null, note);
  }

  async wait(ms: number): Promise<void> {
    await this.parts.clock.sleep(ms, this.turn.signal);
    if (this.turn.signal.aborted) throw new TurnStopped();
  }

  async say(markdown: string, { interim = false } = {}): Promise<void> {
    const id = randomUUID();
    await this.#utter(
      markdown,
      (text) => ({ type: 'text-delta', text, messageId: id }),
      (message) => this.write({ type: 'message', id, message, interim }, id),
    );
  }

  async think(thought: string): Promise<void> {
    await this.#utter(
      thought,
      (text) => ({ type: 'thinking-delta', text }),
      (text) => this.write({ type: 'thinking', text }),
    );
  }

  /** Removes and returns the next message that no step has taken up. */
  takeMessage(): UserMessage | undefined {
    return this.turn.pendingMessages.shift();
  }

  async callTool(
    name: string,
    input: Record<string, unknown>,
    consent: Consent,
    run: (call: RunningCall) => Promise<ToolOutcome> | ToolOutcome,
  ): Promise<ToolOutcome> {
    const { sessionId, signal } = this.turn;
    const id = randomUUID();
    const refusal = this.parts.setup.refusalOf(sessionId, name, input);
    if (refusal) {
      this.write({ type: 'tool-call', callId: id, name, input, id }, id);
      this.write({ type: 'tool-result', callId: id, output: refusal, id, isError: true });
      throw new ActionBlocked(refusal);
    }
    const ask = async () => {
      if (this.asksLate) await this.parts.clock.sleep(STEP_MS, signal);
      return signal.aborted ? null : this.parts.permissions.ask(sessionId, id, name, input);
    };
    const pendingReply = this.#needsConsent(name, input, consent) ? ask() : null;
    this.write({ type: 'tool-call', callId: id, name, input, id }, id);
    const finish = (outcome: ToolOutcome): ToolOutcome => {
      const { output, isError = false } = outcome;
      this.write({ type: 'tool-result', callId: id, output, id, isError });
      return outcome;
    };

    const reply = await pendingReply;
    if (pendingReply && reply?.approved === false) {
      const denied = reply.reason ?? '';
      const outcome = finish({ output: denied || 'The user said no.', isError: true, denied });
      if (reply.decision === 'abort') {
        this.turn.stop();
        throw new TurnStopped();
      }
      return outcome;
    }
    try {
      if (signal.aborted) throw new TurnStopped();
      const update = (patch: Record<string, unknown>) =>
        this.write({ type: 'tool-call-delta', callId: id, patch });
      const outcome = await run({ id, input: reply?.updatedInput ?? input, signal, update });
      if (!signal.aborted) return finish(outcome);
      throw new TurnStopped();
    } catch (error) {
      finish({ output: error instanceof TurnStopped ? 'Stopped' : String(error), isError: true });
      throw error;
    }
  }

  /** Shows a call that takes a moment and has a ready-made output. */
  async showTool(name: string, input: Record<string, unknown>, output: unknown): Promise<void> {
    await this.callTool(name, input, 'none', async () => {
      await this.wait(STEP_MS);
      return { output };
    });
  }

  /** Runs a real command in the conversation's folder, once the user has allowed it. */
  runCommand(command: string): Promise<ToolOutcome> {
    return this.callTool('Bash', { command }, 'once', (call) => {
      const { input } = call;
      const edited =
        input && typeof input === 'object' && 'command' in input ? String(input.command) : command;
      return this.parts.commands.run(edited, call, this.#place);
    });
  }

  async plan(todos: PlanItem[]): Promise<void> {
    await this.callTool('TodoWrite', { todos }, 'none', ({ id }) => {
      this.parts.sessions.keep(this.turn.sessionId, {
        plan: { todos, timestamp: this.now(), sourceEntryId: id },
      });
      this.parts.plans.write(this.turn.sessionId, todos);
      return { output: { newTodos: todos } };
    });
  }

  /** Asks within the conversation. Returns the choice for each question, or nothing when the user refused. */
  async ask(questions: Omit<QuestionItem, 'id' | 'recommended'>[]): Promise<Record<string, unknown> | null> {
    let answers: Record<string, unknown> | null = null;
    await this.callTool('AskUserQuestion', { questions }, 'each-time', ({ input }) => {
      const given = input && typeof input === 'object' && 'answers' in input ? input.answers : null;
      answers = given && typeof given === 'object' ? { ...given } : {};
      return { output: { answers } };
    });
    return answers;
  }

  /** Asks outside the conversation, which goes on by itself when nobody answers in time. */
  async poll(questions: QuestionItem[]): Promise<QuestionOutcome> {
    const outcome = await this.parts.questions.ask(this.turn.sessionId, questions, this.turn.signal);
    if (this.turn.signal.aborted) throw new TurnStopped();
    return outcome;
  }

  /** Asks for a secret without a card. */
  async askSecret(request: SecretRequest): Promise<SecretOutcome> {
    const outcome = await this.parts.secrets.ask(this.turn.sessionId, request, this.turn.signal);
    if (this.turn.signal.aborted) throw new TurnStopped();
    return outcome;
  }

  /**
   * Asks with a decision card. Returns null when the user postpones it or lets it expire: the turn then goes on without
   * it.
   */
  askByCard(request: CardRequest): Promise<CardAnswer | null> {
    return this.#raise(request, CARD_TOOLS[request.kind], { title: request.title });
  }

  /** Runs a command once the user has approved it on a card, which waits on the machine in place of the call. */
  async runParked(command: string, rationale: string): Promise<ToolOutcome | null> {
    if (this.#needsConsent('Bash', { command }, 'once')) {
      const request: CardRequest = {
        kind: 'permission',
        title: 'Run a command',
        rationale,
        options: [
          { id: 'deny', label: 'Deny' },
          { id: 'allow_tool', label: 'Always allow' },
          { id: 'allow_once', label: 'Allow once' },
        ],
        fact: { tool: 'Bash', input: { command } },
      };
      const answer = await this.#raise(request, 'Bash', { command }, { permissionPending: true });
      if (!answer) return null;
      const { choiceIds, note } = answer;
      if (choiceIds.includes('allow_tool')) {
        this.parts.permissions.allow(this.turn.sessionId, [permissionRule('Bash', { command })]);
      } else if (!choiceIds.includes('allow_once')) return { output: '', isError: true, denied: note ?? '' };
    }
    return this.callTool('Bash', { command }, 'none', (call) =>
      this.parts.commands.run(command, call, this.#place),
    );
  }

  /** Adds an item to the persona's list on which no thread works yet. */
  note(todo: Pick<Todo, 'title'> & Partial<Todo>): void {
    this.parts.plans.add(this.parts.personas.ownerOf(this.turn.sessionId), todo);
  }

  /** Proposes an idea, on which the user can decide at any time. */
  propose(idea: NewIdea): void {
    const { ideas, personas } = this.parts;
    ideas.propose(personas.ownerOf(this.turn.sessionId), this.turn.sessionId, idea);
  }

  /** Returns false when the account can't be reached. */
  writeAccountValues(values: Record<string, string | null>): boolean {
    this.parts.writeAccountValues?.(values);
    return this.parts.writeAccountValues !== undefined;
  }

  /** Returns false when this machine can't switch the laptop. */
  async switchLaptop(on: boolean): Promise<boolean> {
    await this.parts.switchLaptop?.(on);
    return this.parts.switchLaptop !== undefined;
  }

  /** Calls the user, as the persona of this conversation. */
  callUser(reason: string): void {
    const contactId = this.parts.personas.ownerOf(this.sessionId);
    const persona = this.parts.personas.list().find(({ id }) => id === contactId);
    this.parts.events.callPlaced({
      callUuid: randomUUID(),
      callerName: persona?.name ?? '',
      contactId,
      reason,
    });
  }

  /** Returns false when there is no vault. */
  putVaultAway(): boolean {
    return this.parts.vault.putAway();
  }

  disturbSkills(): void {
    this.parts.skills.disturb();
  }

  fillDisk(): void {
    this.parts.disk.pretend('critical');
  }

  /** Counts the tokens of a long piece of work. No model is really called. */
  callModel(): void {
    const { sessionId } = this.turn;
    const { modelId } = this.parts.sessions.view(sessionId).metadata;
    this.parts.usage.add(sessionId, modelId, LONG_CALL);
  }

  /** Adds a conversation that ended long ago. The folder is one in the user's home directory. */
  archiveThread(name: string, folder: string): void {
    const { sessions } = this.parts;
    const { id } = sessions.create({ path: join(this.home, folder), name });
    sessions.append(id, { id: randomUUID(), role: 'user', text: name });
    sessions.archive(id, true);
  }

  /** Schedules a task, which runs whether or not the user is there. */
  async schedule(task: Omit<NewTask, 'session_id' | 'workdir'>): Promise<void> {
    await this.callTool('schedule_task', { ...task }, 'none', () => ({
      output: this.parts.schedules.create({
        ...task,
        session_id: this.turn.sessionId,
        workdir: this.workdir,
      }).id,
    }));
  }

  /** Runs the steps of a flow one after another, while clients can watch. */
  async runFlow(flow: Flow, work: (node: FlowNode) => Promise<void>): Promise<void> {
    const { sessions, flows, background } = this.parts;
    const { sessionId, stop } = this.turn;
    const ownerProfileId = `flow-${sessionId}`;
    flows.begin(ownerProfileId, flow);
    const { projection } = sessions.view(sessionId);
    sessions.change(sessionId, { projection: { ...projection, surface: { kind: 'chat', ownerProfileId } } });
    for (const node of flow.nodes) {
      const { id, label: title, sessionId: threadId = null } = node;
      const runId = `${ownerProfileId}-${id}`;
      const end = background.begin({ id: runId, kind: 'dag_node', sessionId, threadId, title, stop });
      flows.change(ownerProfileId, id, { status: 'running' });
      try {
        await work(node);
        flows.change(ownerProfileId, id, { status: 'completed' });
        end('completed');
      } catch (error) {
        flows.change(ownerProfileId, id, { status: 'failed' });
        end('failed');
        throw error;
      }
    }
  }

  /** Adds a message from outside to the conversation, on the user's side. */
  receive(text: string): void {
    this.parts.sessions.append(this.turn.sessionId, { id: randomUUID(), role: 'user', text });
  }

  get connectors(): Connectors {
    return this.parts.connectors;
  }

  /** Delivers a message that a connector has received to its conversation. */
  deliver({ sessionId, text }: { sessionId: string; text: string }): void {
    if (sessionId === this.sessionId) this.receive(text);
    else this.turn.deliver(sessionId, text);
  }

  /** Returns the id of the persona's main conversation. */
  createPersona(name: string): string {
    const { personas } = this.parts;
    const taken = new Set(personas.list().map((persona) => persona.name));
    let free = name;
    for (let count = 2; taken.has(free); count++) free = `${name} ${count}`;
    return personas.create({ name: free, color: '#5B8DEF', memoryMode: 'independent' }).mainThreadId;
  }

  /** Adds a server whose tools the agent can use from now on. */
  addMcpServer(id: string, name: string): void {
    this.parts.setup.addMcpServer({
      id,
      name,
      enabled: true,
      toolNamePrefix: `${id}_`,
      status: 'connected',
      toolCount: 3,
      transport: 'stdio',
      command: `npx ${id}`,
    });
  }

  /** Records a voice call that has ended: a conversation of its own, with a record in this one. */
  recordCall(record: { duration: string; assignments: string[]; decisions: string[] }): void {
    const { sessions } = this.parts;
    const { id } = sessions.create({ path: this.workdir, name: 'Voice call' });
    sessions.changeMetadata(id, { liveCallOf: this.turn.sessionId, liveCallRecord: record });
    const { surface, visibility } = sessions.view(id).projection;
    sessions.change(id, { projection: { surface, visibility: { ...visibility, showInHistory: false } } });
    const points = [...record.assignments, ...record.decisions].map((point) => `- ${point}`);
    this.receive([`[通话记录] 时长 ${record.duration} ${id}`, ...points].join('\n'));
  }

  /** Reports an older version of the machine's software for this conversation. */
  pretendVersion(version: string): void {
    this.parts.sessions.changeMetadata(this.turn.sessionId, { version });
  }

  /** Lists a file that the call has created or changed. */
  reportFile(path: string, toolCallId: string, byteSize: number): void {
    const { sessionId } = this.turn;
    const { sessions } = this.parts;
    const made = sessions.record(sessionId).artifacts ?? [];
    const others = made.filter(({ id }) => id !== path);
    // Clients order files by time, so no two may have the same.
    const changedAt = Math.max(this.now(), (made.at(-1)?.updatedAtMs ?? 0) + 1);
    const artifact: Artifact = {
      id: path,
      sessionId,
      canonicalPath: path,
      toolCallId,
      kind: 'file',
      operation: others.length < made.length ? 'updated' : 'created',
      status: 'available',
      byteSize,
      modifiedAtMs: changedAt,
      updatedAtMs: changedAt,
    };
    sessions.keep(sessionId, { artifacts: [...others, artifact] });
    this.write({ type: 'session-artifact', artifact });
  }

  /** Clients receive the reaction with the next rows that they request. */
  react(messageId: string, emoji: string): void {
    const { sessions } = this.parts;
    const { sessionId } = this.turn;
    const createdAt = new Date(this.now()).toISOString();
    const event = { messageId, emoji, actor: 'agent', action: 'add', createdAt } as const;
    sessions.keep(sessionId, { reactions: withReaction(sessions.record(sessionId).reactions, event) });
  }

  /** Delegates work to sub-agents, whose own steps are stored in a side chain of the call. */
  async delegate(
    name: 'Task' | 'dispatch_task',
    input: Record<string, unknown>,
    work: (steps: AgentSteps) => Promise<unknown>,
  ): Promise<void> {
    await this.callTool(name, input, 'none', async ({ id }) => {
      const steps = new AgentSteps(this.parts, this.turn, id);
      const { sessionId, stop } = this.turn;
      const title = typeof input.description === 'string' ? input.description : name;
      const end = this.parts.background.begin({
        id,
        kind: 'subagent',
        sessionId,
        threadId: null,
        title,
        stop,
      });
      try {
        const output = await work(steps);
        end('completed');
        return { output };
      } finally {
        end('cancelled');
      }
    });
  }

  /** Starts a thread for a task, which works while the agent goes on. Returns the thread's id. */
  async dispatch(title: string, task: string): Promise<string> {
    let threadId = '';
    await this.callTool('dispatch_task', { title, task, workdir: this.workdir }, 'none', () => {
      threadId = this.turn.dispatch(title, task);
      return { output: JSON.stringify({ session_id: threadId }) };
    });
    return threadId;
  }

  picture(data: string): void {
    this.write({ type: 'image', source: { type: 'base64', media_type: 'image/png', data } });
  }

  /** Sends something that clients show for the moment and never store. */
  stream(item: StreamItem): void {
    this.parts.events.streamed(this.turn.sessionId, item);
  }

  write(item: StreamItem, id: string = randomUUID()): void {
    const chain = this.taskCallId && { isSidechain: true, parentToolUseId: this.taskCallId, uuid: id };
    const text = agentRecord({ ...item, ...chain });
    this.parts.sessions.append(this.turn.sessionId, { id, role: 'assistant', text });
  }

  /** Streams a text piece by piece. When the turn is stopped, what was said so far stays. */
  async #utter(text: string, piece: (text: string) => StreamItem, store: (said: string) => void) {
    let said = '';
    try {
      for (const part of pieces(text, this.pace.chars)) {
        await this.wait(this.pace.everyMs);
        said += part;
        // A sub-agent's text is sent as a whole: only the main agent's text is streamed.
        if (!this.taskCallId) this.stream(piece(part));
      }
    } finally {
      if (said.trim()) store(said);
    }
  }

  /** The result of the call names the card. */
  async #raise(
    request: CardRequest,
    tool: string,
    input: Record<string, unknown>,
    result: Record<string, unknown> = {},
  ): Promise<CardAnswer | null> {
    const { sessionId, personaThreadId, signal } = this.turn;
    const { cardId, outcome } = this.parts.cards.raise(sessionId, personaThreadId, request, signal);
    await this.callTool(tool, input, 'none', () => ({ output: { ...result, cardId } }));
    const ended = await outcome;
    switch (ended.kind) {
      case 'answered':
        return ended.answer;
      case 'shelved':
        await this.say('It can wait. I go on as soon as you have decided.');
        return null;
      case 'expired':
        await this.say('Time is up, so I leave it.');
        return null;
      case 'withdrawn':
        throw new TurnStopped();
    }
  }

  #needsConsent(name: string, input: unknown, consent: Consent): boolean {
    if (consent === 'none') return false;
    if (consent === 'each-time') return true;
    const { view, allowedTools } = this.parts.sessions.record(this.turn.sessionId);
    if (allowedTools.includes(permissionRule(name, input))) return false;
    if (view.permissionMode === 'bypassPermissions') return false;
    return consent === 'once' || view.permissionMode !== 'acceptEdits';
  }
}

/** Cuts a text at the first blank after every `chars` characters. The pieces together are the text again. */
export function pieces(text: string, chars: number): string[] {
  return text.match(new RegExp(`[\\s\\S]{1,${chars}}\\S*\\s*`, 'g')) ?? [];
}
