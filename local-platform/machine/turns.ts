import { randomUUID } from 'node:crypto';
import { answer, pursue, suggestions } from './agent/agent';
import { AgentFailure, AgentSteps, type StepParts, type Turn, TurnStopped } from './agent/steps';
import type { Card } from './cards';
import type { ObjectStore } from './files/objects';
import type { Goals } from './goals';
import { deliverable, type OutboxMessage, outboxMessageSchema, type UserMessage } from './messages';
import { DEFAULT_PERSONA_ID } from './personas';
import type { MessageQueue } from './queue';
import { UNTITLED_NAME } from './sessions';
import type { ScheduledTask, StartRun } from './tasks/schedules';
import { agentRecord, type RowAttachment, type StreamItem } from './transcript/rows';

export type TurnParts = StepParts & {
  queue: MessageQueue;
  goals: Goals;
  objects: ObjectStore;
  log: (line: string) => void;
};

type RunningTurn = { turn: Turn; done: Promise<void> };

const NAME_MAX_CHARS = 48;
/** A rough estimate, so that the context fills up as a conversation goes on. */
const TURN_TOKENS = 2500;
/** The part of these tokens that the next turn finds in the cache. */
const CACHED_TURN_TOKENS = 2000;
const ANSWER_TOKENS = 600;

/**
 * Delivers messages to the agent, one turn at a time in each conversation. A message that arrives during a turn waits
 * in the queue or, when it is sent directly, reaches the running turn. Each id is written once, however often it is
 * sent.
 */
export class Turns {
  #running = new Map<string, RunningTurn>();
  /** Conversations whose end is being removed. Their queues must wait, or new messages would be removed with it. */
  #cutting = new Set<string>();
  #closing = false;

  constructor(private readonly parts: TurnParts) {}

  isBusy(sessionId: string): boolean {
    return this.#running.has(sessionId);
  }

  /** Delivers a message when the agent is free, and queues it otherwise. Returns which of the two happened. */
  enqueue(sessionId: string, message: OutboxMessage): { dispatched: boolean } {
    const { sessions, queue } = this.parts;
    if (sessions.transcript(sessionId).indexOf(message.id) >= 0) return { dispatched: true };
    if (this.isBusy(sessionId)) {
      queue.add(sessionId, message);
      this.parts.events.queueChanged(sessionId);
      return { dispatched: false };
    }
    this.deliver(sessionId, deliverable(message));
    return { dispatched: true };
  }

  /** Delivers a message at once, even during a turn. */
  deliver(sessionId: string, message: UserMessage): void {
    const { sessions, queue, goals, events } = this.parts;
    if (queue.remove(sessionId, message.id)) events.queueChanged(sessionId);
    const { id, text, replyTo } = message;
    const attachments = [...message.images.map((image) => this.#keepPicture(image)), ...message.attachments];
    const row = sessions.append(sessionId, {
      id,
      role: 'user',
      text,
      ...(attachments.length > 0 ? { attachments } : {}),
      ...(replyTo ? { replyTo } : {}),
    });
    if (!row) return;
    if (sessions.view(sessionId).metadata.name === UNTITLED_NAME && message.words.trim()) {
      const [title = ''] = message.words.trim().split('\n');
      sessions.changeMetadata(sessionId, { name: title.slice(0, NAME_MAX_CHARS) });
    }
    if (message.goal) goals.set(sessionId, message.goal.objective, message.goal.tokenBudget);
    const running = this.#running.get(sessionId);
    if (running) running.turn.pendingMessages.push(message);
    else this.#begin(sessionId, [message]);
  }

  /** Stops the running turn. The text so far stays. */
  async stop(sessionId: string): Promise<void> {
    const running = this.#running.get(sessionId);
    running?.turn.stop();
    await running?.done;
  }

  /** Stops the running turn and removes rows. Then the queue goes on. */
  async cut(sessionId: string, cutRows: () => number): Promise<number> {
    this.#cutting.add(sessionId);
    try {
      await this.stop(sessionId);
      return cutRows();
    } finally {
      this.#cutting.delete(sessionId);
      this.next(sessionId);
    }
  }

  /** Ends all work of a conversation, also work that begins while its last turn ends. */
  async end(sessionId: string): Promise<void> {
    while (this.isBusy(sessionId)) {
      this.parts.queue.clear(sessionId);
      await this.stop(sessionId);
    }
    this.parts.queue.clear(sessionId);
  }

  /** Starts the next work that waits: a message of the queue, or else the next round towards the goal. */
  next(sessionId: string): void {
    if (this.#closing || this.#cutting.has(sessionId) || this.isBusy(sessionId)) return;
    if (!this.parts.sessions.view(sessionId).active) return;
    const [waiting] = this.parts.queue.list(sessionId);
    if (waiting) {
      this.deliver(sessionId, deliverable(waiting));
      // A message that was delivered just before a crash has started no turn.
      this.next(sessionId);
      return;
    }
    const goal = this.parts.goals.get(sessionId);
    if (goal?.status !== 'active') return;
    this.#begin(sessionId, [], async (steps) => {
      await pursue(steps, goal);
      this.parts.goals.finishRound(sessionId);
    });
  }

  /** Called when a card was answered for which no turn waits any more. */
  takeUp({ sessionId, title }: Card): void {
    if (this.#closing || !this.parts.sessions.has(sessionId)) return;
    const words = `Now that you have decided (“${title}”), I go on with it.`;
    if (this.isBusy(sessionId)) this.#write(sessionId, { type: 'message', message: words });
    else this.#begin(sessionId, [], (steps) => steps.say(words));
  }

  /** Called after a restart: reports that a turn was interrupted, and goes on with the work that waits. */
  recover(): void {
    for (const { view, turnId } of this.parts.sessions.records()) {
      if (turnId) {
        this.parts.permissions.withdrawAll(view.id);
        this.#write(view.id, {
          type: 'message',
          message: 'I was restarted while I worked, and stopped here.',
        });
        this.#write(view.id, { type: 'turn_aborted', id: turnId });
        this.#settle(view.id, turnId, true);
      }
      this.next(view.id);
    }
  }

  async close(): Promise<void> {
    this.#closing = true;
    await Promise.all([...this.#running.keys()].map((sessionId) => this.stop(sessionId)));
  }

  /** Begins a turn. It runs `work` first, if any, and then answers the messages. */
  #begin(
    sessionId: string,
    pendingMessages: UserMessage[],
    work?: (steps: AgentSteps) => Promise<void>,
  ): void {
    const { sessions, permissions, personas, events } = this.parts;
    const controller = new AbortController();
    const turn: Turn = {
      id: randomUUID(),
      sessionId,
      signal: controller.signal,
      pendingMessages,
      stop: () => {
        controller.abort();
        permissions.withdrawAll(sessionId);
      },
      personaThreadId: personas.mainThreadOf(sessionId),
      dispatch: (title, task) => this.#dispatch(sessionId, title, task),
      deliver: (target, text) =>
        void this.enqueue(target, outboxMessageSchema.parse({ id: randomUUID(), text })),
    };
    this.#write(sessionId, { type: 'task_started', id: turn.id });
    sessions.keep(sessionId, { turnId: turn.id });
    const { updatedAt } = sessions.view(sessionId);
    events.alive(
      sessions.set(sessionId, {
        thinking: true,
        thinkingAt: updatedAt,
        activeAt: updatedAt,
        lastTurnError: false,
      }),
    );
    events.streamed(sessionId, { type: 'stream-start' });
    this.parts.plans.noteChange(sessionId);
    const running: RunningTurn = { turn, done: Promise.resolve() };
    this.#running.set(sessionId, running);
    running.done = this.#run(turn, work);
  }

  #dispatch(sessionId: string, title: string, task: string): string {
    const { personas, sessions, plans, background } = this.parts;
    const wobbaId = personas.ownerOf(sessionId);
    const threadId = personas.startThread(wobbaId, undefined, title);
    const { projection } = sessions.view(threadId);
    sessions.change(threadId, { projection: { ...projection, lineage: { parentThreadId: sessionId } } });
    plans.add(wobbaId, { title, todoStatus: 'in_progress', threadIds: [threadId] });
    const end = background.begin({
      id: threadId,
      kind: 'task_thread',
      sessionId,
      threadId,
      title,
      subtitle: task,
      stop: () => this.stop(threadId),
    });
    this.enqueue(threadId, outboxMessageSchema.parse({ id: randomUUID(), text: task }));
    void this.#running.get(threadId)?.done.then(() => {
      end(this.#howItEnded(threadId));
      if (this.#closing || !sessions.has(sessionId)) return;
      const result = sessions.view(threadId).lastMessagePreview?.text ?? '';
      const text = `[子会话完成] 你派出的子会话 ${threadId}\n\n${result}`;
      sessions.append(sessionId, { id: randomUUID(), role: 'user', text });
    });
    return threadId;
  }

  /** Each run of a scheduled task has a conversation of its own. */
  runScheduled({ id, name, task_prompt, workdir, session_id }: ScheduledTask): ReturnType<StartRun> {
    const { personas, sessions, background } = this.parts;
    const owner = session_id && sessions.has(session_id) ? personas.ownerOf(session_id) : DEFAULT_PERSONA_ID;
    const sessionId = personas.startThread(owner, workdir || undefined, name);
    sessions.changeMetadata(sessionId, { scheduledTaskId: id });
    const end = background.begin({
      id: sessionId,
      kind: 'scheduled_run',
      sessionId: session_id ?? sessionId,
      threadId: sessionId,
      title: name,
      stop: () => this.stop(sessionId),
    });
    this.enqueue(sessionId, outboxMessageSchema.parse({ id: randomUUID(), text: task_prompt }));
    const outcome = async () => {
      await this.#running.get(sessionId)?.done;
      const ended = this.#howItEnded(sessionId);
      end(ended);
      const summary = sessions.has(sessionId) ? sessions.view(sessionId).lastMessagePreview?.text : '';
      return { errored: ended !== 'completed', reported: false, summary: summary ?? '' };
    };
    return { sessionId, outcome: outcome() };
  }

  #howItEnded(sessionId: string): 'completed' | 'failed' | 'cancelled' {
    const { sessions } = this.parts;
    if (!sessions.has(sessionId) || sessions.record(sessionId).wasStopped) return 'cancelled';
    return sessions.view(sessionId).lastTurnError ? 'failed' : 'completed';
  }

  async #run(turn: Turn, work?: (steps: AgentSteps) => Promise<void>): Promise<void> {
    const { sessionId } = turn;
    let words = '';
    let failure: unknown = null;
    try {
      const steps = new AgentSteps(this.parts, turn);
      await work?.(steps);
      for (let message = steps.takeMessage(); message; message = steps.takeMessage()) {
        words = message.words;
        await answer(steps, message);
      }
    } catch (error) {
      failure = error;
    }
    this.parts.events.streamed(sessionId, { type: 'stream-end' });
    const stopped = failure instanceof TurnStopped;
    if (stopped) {
      this.#pauseGoal(sessionId);
      this.#write(sessionId, { type: 'turn_aborted', id: turn.id });
    } else if (failure) {
      this.#pauseGoal(sessionId);
      this.#writeFailure(turn, failure);
    } else {
      this.#write(sessionId, { type: 'context_usage', ...this.#usage(sessionId) });
      this.#write(sessionId, { type: 'prompt-suggestion', suggestions: suggestions(words) });
      this.#write(sessionId, { type: 'task_complete', id: turn.id, status: 'completed' });
    }
    this.#running.delete(sessionId);
    this.parts.sessions.keep(sessionId, { wasStopped: stopped });
    this.#settle(sessionId, turn.id, failure !== null && !stopped);
    // After an error, the messages that the user added still need an answer. A stop ends them too.
    if (!stopped && !this.#closing && turn.pendingMessages.length > 0)
      this.#begin(sessionId, turn.pendingMessages);
    else this.next(sessionId);
  }

  #writeFailure(turn: Turn, failure: unknown): void {
    const message = failure instanceof Error ? failure.message : String(failure);
    if (!(failure instanceof AgentFailure)) this.parts.log(`A turn broke: ${message}`);
    const recoverable = failure instanceof AgentFailure && failure.recoverable;
    this.#write(turn.sessionId, { type: 'error', message, recoverable, turnId: turn.id });
    this.#write(turn.sessionId, { type: 'task_complete', id: turn.id, status: 'failed' });
  }

  #settle(sessionId: string, turnId: string, failed: boolean): void {
    const { sessions, events } = this.parts;
    sessions.keep(sessionId, { turnId: null });
    const { updatedAt } = sessions.view(sessionId);
    const settled = { thinking: false, thinkingAt: updatedAt, activeAt: updatedAt, lastTurnError: failed };
    events.alive(sessions.set(sessionId, { ...settled, unread: true, lastReplyTurnId: turnId }));
    events.unreadChanged(sessionId, true, turnId);
    this.parts.plans.noteChange(sessionId);
  }

  #usage(sessionId: string) {
    const { contextTokens, contextWindowTokens, metadata } = this.parts.sessions.view(sessionId);
    const total = contextTokens + TURN_TOKENS;
    this.parts.usage.add(sessionId, metadata.modelId, {
      input: TURN_TOKENS - CACHED_TURN_TOKENS,
      output: ANSWER_TOKENS,
      cacheRead: contextTokens,
      cacheCreation: CACHED_TURN_TOKENS,
    });
    this.parts.sessions.set(sessionId, { contextTokens: total });
    return { total_tokens: total, max_tokens: contextWindowTokens };
  }

  #pauseGoal(sessionId: string): void {
    // A restart doesn't pause the goal.
    if (!this.#closing && this.parts.goals.get(sessionId)?.status === 'active') {
      this.parts.goals.change(sessionId, { action: 'pause' });
    }
  }

  #keepPicture({ media_type, data }: UserMessage['images'][number]): RowAttachment {
    const { objectId, size } = this.parts.objects.savePicture(data);
    return { kind: 'image', object_id: objectId, mime_type: media_type, byte_size: size };
  }

  #write(sessionId: string, item: StreamItem): void {
    this.parts.sessions.append(sessionId, { id: randomUUID(), role: 'assistant', text: agentRecord(item) });
  }
}
