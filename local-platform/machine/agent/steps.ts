import { randomUUID } from 'node:crypto';
import type { CardAnswer, CardRequest, Cards } from '../cards';
import type { Clock } from '../clock';
import type { Commands } from '../commands';
import type { MachineEvents } from '../events';
import type { UserMessage } from '../messages';
import { type Permissions, permissionRule } from '../permissions';
import type { QuestionItem, QuestionOutcome, Questions } from '../questions';
import { withReaction } from '../reactions';
import type { PlanItem } from '../sessionRecord';
import type { SessionBook } from '../sessions';
import { agentRecord, type StreamItem } from '../transcript/rows';

/** A turn as its steps see it. */
export type Turn = {
  id: string;
  sessionId: string;
  signal: AbortSignal;
  /** What the user said while the turn ran, until a step takes it up. */
  heard: UserMessage[];
  stop(): void;
  /** Starts a thread, whose answer comes back as a report; gives the thread's id. */
  dispatch(title: string, task: string): string;
};

export type StepParts = {
  sessions: SessionBook;
  permissions: Permissions;
  questions: Questions;
  cards: Cards;
  commands: Commands;
  events: MachineEvents;
  clock: Clock;
};

export class TurnStopped extends Error {
  override name = 'TurnStopped';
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
  /** The user said no; with the reason, if one was given. */
  denied?: string;
};

export type RunningCall = {
  id: string;
  /** The input as the user left it when allowing the call. */
  input: unknown;
  signal: AbortSignal;
  /** Lays new fields over the call's input, such as the output so far. */
  tell(patch: Record<string, unknown>): void;
};

/**
 * When a call needs the user's word: never, unless the permission mode lets files be edited, unless the same call
 * was allowed for the conversation before, or each time.
 */
export type Consent = 'none' | 'for-edits' | 'once' | 'each-time';

export type Pace = { everyMs: number; chars: number };
export const PACES = {
  slow: { everyMs: 120, chars: 8 },
  normal: { everyMs: 25, chars: 12 },
  fast: { everyMs: 5, chars: 40 },
} satisfies Record<string, Pace>;

const FREE_EDIT_MODES = new Set(['acceptEdits', 'bypassPermissions']);
const STEP_MS = 400;

/** Everything the agent can do in a turn: each step is streamed while it happens and stored when it is done. */
export class AgentSteps {
  pace: Pace = PACES.normal;

  constructor(
    private readonly parts: StepParts,
    readonly turn: Turn,
    /** The call whose sub-agent these steps are, if any. */
    private readonly taskCallId: string | null = null,
  ) {}

  get workdir(): string {
    return this.parts.sessions.view(this.turn.sessionId).metadata.path;
  }

  get home(): string {
    return this.parts.sessions.view(this.turn.sessionId).metadata.homeDir;
  }

  now(): number {
    return this.parts.clock.now();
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

  /** What the user added since the last step that asked. */
  hear(): UserMessage | undefined {
    return this.turn.heard.shift();
  }

  async callTool(
    name: string,
    input: Record<string, unknown>,
    consent: Consent,
    run: (call: RunningCall) => Promise<ToolOutcome> | ToolOutcome,
  ): Promise<ToolOutcome> {
    const { sessionId, signal } = this.turn;
    const id = randomUUID();
    // The request goes out before the call's own row, which then shows that it waits for an answer.
    const asked = this.#needsConsent(name, input, consent)
      ? this.parts.permissions.ask(sessionId, id, name, input)
      : null;
    this.write({ type: 'tool-call', callId: id, name, input, id }, id);
    const finish = (outcome: ToolOutcome): ToolOutcome => {
      const { output, isError = false } = outcome;
      this.write({ type: 'tool-result', callId: id, output, id, isError });
      return outcome;
    };

    const reply = await asked;
    if (asked && reply?.approved === false) {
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
      const tell = (patch: Record<string, unknown>) =>
        this.write({ type: 'tool-call-delta', callId: id, patch });
      const outcome = await run({ id, input: reply?.updatedInput ?? input, signal, tell });
      if (!signal.aborted) return finish(outcome);
      throw new TurnStopped();
    } catch (error) {
      finish({ output: error instanceof TurnStopped ? 'Stopped' : String(error), isError: true });
      throw error;
    }
  }

  /** A call that takes a moment and gives a ready-made output. */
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
      return this.parts.commands.run(edited, call, { cwd: this.workdir, home: this.home });
    });
  }

  async plan(todos: PlanItem[]): Promise<void> {
    await this.callTool('TodoWrite', { todos }, 'none', ({ id }) => {
      this.parts.sessions.keep(this.turn.sessionId, {
        plan: { todos, timestamp: this.now(), sourceEntryId: id },
      });
      return { output: { newTodos: todos } };
    });
  }

  /** Asks inside the conversation; the choice by question, or nothing when the user said no. */
  async ask(questions: Omit<QuestionItem, 'id' | 'recommended'>[]): Promise<Record<string, unknown> | null> {
    let answers: Record<string, unknown> | null = null;
    await this.callTool('AskUserQuestion', { questions }, 'each-time', ({ input }) => {
      const given = input && typeof input === 'object' && 'answers' in input ? input.answers : null;
      answers = given && typeof given === 'object' ? { ...given } : {};
      return { output: { answers } };
    });
    return answers;
  }

  /** Asks beside the conversation; it goes on by itself when nobody answers in time. */
  async poll(questions: QuestionItem[]): Promise<QuestionOutcome> {
    const outcome = await this.parts.questions.ask(this.turn.sessionId, questions, this.turn.signal);
    if (this.turn.signal.aborted) throw new TurnStopped();
    return outcome;
  }

  /** Asks with a decision card. */
  decide(questions: QuestionItem[]): Promise<CardAnswer> {
    const title = questions[0]?.question ?? '';
    return this.#askByCard({ kind: 'question', title, fact: { questions } }, 'decision', { questions });
  }

  /** Runs a command once a card has been approved, which waits on the machine in the call's place. */
  async runParked(command: string, rationale: string): Promise<ToolOutcome> {
    const request: CardRequest = {
      kind: 'permission',
      title: 'Run a command',
      rationale,
      options: [
        { id: 'deny', label: 'Deny' },
        { id: 'allow_once', label: 'Allow once' },
      ],
      fact: { tool: 'Bash', input: { command } },
    };
    const { choiceIds, note } = await this.#askByCard(
      request,
      'Bash',
      { command },
      { permissionPending: true },
    );
    if (!choiceIds.includes('allow_once')) return { output: '', isError: true, denied: note ?? '' };
    return this.callTool('Bash', { command }, 'none', (call) =>
      this.parts.commands.run(command, call, { cwd: this.workdir, home: this.home }),
    );
  }

  /** Has the user confirm what can't be taken back. */
  confirm(title: string, fact: Record<string, unknown>): Promise<CardAnswer> {
    return this.#askByCard({ kind: 'confirm', title, fact }, 'confirm_action', { title });
  }

  /** Something from outside reaches the conversation, on the user's side. */
  receive(text: string): void {
    this.parts.sessions.append(this.turn.sessionId, { id: randomUUID(), role: 'user', text });
  }

  /** A file that the call has made or changed. */
  tellOfFile(path: string, toolCallId: string, byteSize: number): void {
    const { sessionId } = this.turn;
    const artifact = {
      id: path,
      sessionId,
      canonicalPath: path,
      toolCallId,
      byteSize,
      updatedAtMs: this.now(),
    };
    this.write({ type: 'session-artifact', artifact: { ...artifact, kind: 'file', status: 'available' } });
  }

  /** Clients learn of it with the next rows that they ask for. */
  react(messageId: string, emoji: string): void {
    const { sessions } = this.parts;
    const { sessionId } = this.turn;
    const createdAt = new Date(this.now()).toISOString();
    const event = { messageId, emoji, actor: 'agent', action: 'add', createdAt } as const;
    sessions.keep(sessionId, { reactions: withReaction(sessions.record(sessionId).reactions, event) });
  }

  /** Hands work to sub-agents, whose own steps are kept in a side chain under the call. */
  async delegate(
    name: 'Task' | 'dispatch_task',
    input: Record<string, unknown>,
    work: (steps: AgentSteps) => Promise<unknown>,
  ): Promise<void> {
    await this.callTool(name, input, 'none', async ({ id }) => {
      const steps = new AgentSteps(this.parts, this.turn, id);
      return { output: await work(steps) };
    });
  }

  /** Hands a task to a thread of its own, which works on while the agent goes on. */
  async dispatch(title: string, task: string): Promise<void> {
    await this.callTool('dispatch_task', { title, task, workdir: this.workdir }, 'none', () => ({
      output: JSON.stringify({ session_id: this.turn.dispatch(title, task) }),
    }));
  }

  picture(data: string): void {
    this.write({ type: 'image', source: { type: 'base64', media_type: 'image/png', data } });
  }

  /** Something that clients show while it lasts and never store. */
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
        // A sub-agent's words are told when they are whole: the live text is the main agent's.
        if (!this.taskCallId) this.stream(piece(part));
      }
    } finally {
      if (said.trim()) store(said);
    }
  }

  /** The result of the call names the card. */
  async #askByCard(
    request: CardRequest,
    tool: string,
    input: Record<string, unknown>,
    result: Record<string, unknown> = {},
  ): Promise<CardAnswer> {
    const { sessionId, signal } = this.turn;
    const { cardId, answer } = this.parts.cards.raise(sessionId, request, signal);
    await this.callTool(tool, input, 'none', () => ({ output: { ...result, cardId } }));
    const given = await answer;
    if (!given) throw new TurnStopped();
    return given;
  }

  #needsConsent(name: string, input: unknown, consent: Consent): boolean {
    if (consent === 'none') return false;
    if (consent === 'each-time') return true;
    const { view, allowedTools } = this.parts.sessions.record(this.turn.sessionId);
    if (allowedTools.includes(permissionRule(name, input))) return false;
    return consent === 'once' || !FREE_EDIT_MODES.has(view.permissionMode);
  }
}

/** Cuts a text behind the first blank after each so many characters; the pieces together are the text. */
export function pieces(text: string, chars: number): string[] {
  return text.match(new RegExp(`[\\s\\S]{1,${chars}}\\S*\\s*`, 'g')) ?? [];
}
