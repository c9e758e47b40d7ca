import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../../contract';
import type { Card, Cards } from '../cards';
import type { Clock } from '../clock';
import type { MachineEvents } from '../events';
import type { Personas } from '../personas';
import type { PlanItem } from '../sessionRecord';
import type { SessionBook } from '../sessions';

export type Todo = {
  todoId: string;
  title: string;
  todoStatus: PlanItem['status'];
  note?: string;
  waitingOn?: 'user' | 'external';
  /** What it asks of the user. */
  ask?: string;
  threadIds: string[];
  createdAtMs: number;
  updatedAtMs: number;
};

type Plan = {
  revision: number;
  todos: Todo[];
  /** The threads of removed items: they are no longer anybody's work. */
  dropped?: string[];
};
type Thread = ReturnType<WorkPlans['threads']>[number];

const CARD_STATUSES = ['pending', 'answered', 'expired', 'withdrawn'];
/** As the plan calls them; a thread that waits for an answer is at work too. */
const THREAD_STATES = new Map([
  ['done', 'handed_back'],
  ['waiting', 'running'],
]);

const keyOf = (wobbaId: string) => `machine/plan/${wobbaId}`;

/** What each persona has to do, with the threads that work on it and the cards that these have raised. */
export class WorkPlans {
  /** What clients were last told of each persona's plan. */
  #told = new Map<string, string>();

  constructor(
    private readonly store: RecordStore,
    private readonly sessions: SessionBook,
    private readonly personas: Personas,
    private readonly cards: Cards,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {}

  /** The whole plan but for the items that were done long ago. */
  head(wobbaId: string, doneLimit: number) {
    const { items, unlinked } = this.#content(wobbaId);
    const done = items.filter(isDone);
    return {
      wobbaId,
      mainThreadId: this.#mainThreadOf(wobbaId),
      revision: this.#revise(wobbaId),
      items: [...items.filter((item) => !isDone(item)), ...done.slice(0, doneLimit)],
      unlinked: { ...unlinked, threads: unlinked.threads.filter(({ state }) => state !== 'closed') },
      doneTotal: done.length,
      doneNextCursor: done.length > doneLimit ? String(doneLimit) : null,
      unlinkedClosedCount: unlinked.threads.filter(({ state }) => state === 'closed').length,
    };
  }

  page(wobbaId: string, section: 'done' | 'history', cursor: string | null, limit: number) {
    const { items, unlinked } = this.#content(wobbaId);
    const done = items.filter(isDone);
    const closed = unlinked.threads.filter(({ state }) => state === 'closed');
    const total = (section === 'done' ? done : closed).length;
    const start = Number(cursor ?? 0);
    const end = start + limit;
    return {
      wobbaId,
      revision: this.#revise(wobbaId),
      section,
      items: section === 'done' ? done.slice(start, end) : [],
      threads: section === 'history' ? closed.slice(start, end) : [],
      nextCursor: end < total ? String(end) : null,
      total,
    };
  }

  add(wobbaId: string, ...added: (Partial<Todo> & { title: string })[]): void {
    const now = this.clock.now();
    this.#change(wobbaId, (todos) => [
      ...todos,
      ...added.map((todo) => ({
        todoId: randomUUID(),
        todoStatus: 'pending' as const,
        threadIds: [],
        createdAtMs: now,
        updatedAtMs: now,
        ...todo,
      })),
    ]);
  }

  /** A persona's agent has written down its plan; what it leaves out stays. */
  write(sessionId: string, plan: readonly PlanItem[]): void {
    const wobbaId = this.personas.ownerOf(sessionId);
    if (this.#mainThreadOf(wobbaId) !== sessionId) return;
    const now = this.clock.now();
    this.#change(wobbaId, (todos) => {
      const held = new Map(todos.map((todo) => [todo.todoId, todo]));
      for (const { id, content, status } of plan) {
        const earlier = held.get(id) ?? { threadIds: [], createdAtMs: now };
        held.set(id, { ...earlier, todoId: id, title: content, todoStatus: status, updatedAtMs: now });
      }
      return [...held.values()];
    });
  }

  /** Gives the threads that worked on it, and withdraws what these have asked. */
  remove(wobbaId: string, todoId: string): string[] {
    const item = this.#content(wobbaId).items.find((held) => held.todoId === todoId);
    if (!item) throw new OperationError('todo not found');
    for (const { cardId, open } of item.cards) if (open) this.cards.withdraw(cardId);
    const threadIds = item.threads.map(({ threadId }) => threadId);
    const plan = this.#plan(wobbaId);
    this.store.set(keyOf(wobbaId), { ...plan, dropped: [...(plan.dropped ?? []), ...threadIds] });
    this.#change(wobbaId, (todos) => todos.filter((todo) => todo.todoId !== todoId));
    return threadIds;
  }

  /** Tells clients when something has changed about the plan to which the conversation belongs. */
  noteChange(sessionId: string): void {
    if (this.sessions.has(sessionId)) this.#tell(this.personas.ownerOf(sessionId));
  }

  threads(wobbaId: string) {
    const closed = this.sessions
      .records()
      .filter(({ view }) => view.metadata.wobbaId === wobbaId && view.projection.visibility.archived)
      .map(({ view: { id, metadata, createdAt, lastMessagePreview } }) => ({
        threadId: id,
        title: metadata.name,
        agentId: metadata.vendor,
        createdAt,
        summary: lastMessagePreview?.text ?? null,
        workdir: metadata.path,
        state: 'closed' as const,
      }));
    const open = this.personas
      .threads(wobbaId)
      .map(({ status, ...thread }) => ({ ...thread, state: THREAD_STATES.get(status) ?? status }));
    return [...open, ...closed].map(({ threadId, title, state, agentId, createdAt, summary, workdir }) => ({
      threadId,
      title,
      state,
      agentId,
      handbacks: state === 'handed_back' ? 1 : 0,
      createdAtMs: createdAt,
      lastActivityAtMs: this.sessions.view(threadId).updatedAt,
      summary,
      workdir,
    }));
  }

  #content(wobbaId: string) {
    const main = this.#mainThreadOf(wobbaId);
    const threads = new Map(this.threads(wobbaId).map((thread) => [thread.threadId, thread]));
    const cards = CARD_STATUSES.flatMap((status) => this.cards.list({ status, wobbaId: main }).cards);
    const linked = new Set<string>();
    const { todos, dropped = [] } = this.#plan(wobbaId);
    const items = todos.map((todo, planIndex) => {
      const own = todo.threadIds.flatMap((id, seq): (Thread & { seq: number })[] => {
        const thread = threads.get(id);
        return thread ? [{ ...thread, seq }] : [];
      });
      const raised = cards.filter((card) => todo.threadIds.includes(card.sessionId));
      for (const { threadId } of own) linked.add(threadId);
      for (const { id } of raised) linked.add(id);
      const isHandedBack = own.at(-1)?.state === 'handed_back';
      return {
        ...todo,
        wobbaId,
        planIndex,
        acceptance: todo.todoStatus === 'completed' ? 'accepted' : isHandedBack ? 'awaiting_review' : 'none',
        threads: own,
        cards: raised.map((card) => workItemCard(card, main)),
      };
    });
    return {
      items: [
        ...items.filter((item) => !isDone(item)),
        ...items.filter(isDone).sort((a, b) => b.updatedAtMs - a.updatedAtMs),
      ],
      unlinked: {
        threads: [...threads.values()]
          .filter(({ threadId }) => !linked.has(threadId))
          .map((thread) =>
            dropped.includes(thread.threadId) && thread.state !== 'running'
              ? { ...thread, state: 'closed' }
              : thread,
          ),
        cards: cards
          .filter((card) => isOpen(card) && !linked.has(card.id))
          .map((card) => workItemCard(card, main)),
      },
    };
  }

  #change(wobbaId: string, change: (todos: Todo[]) => Todo[]): void {
    const plan = this.#plan(wobbaId);
    this.store.set(keyOf(wobbaId), { ...plan, todos: change(plan.todos) });
    this.#tell(wobbaId);
  }

  #tell(wobbaId: string): void {
    const { revision } = this.#plan(wobbaId);
    const revised = this.#revise(wobbaId);
    if (revised > revision) this.events.workItemsChanged(wobbaId, revised);
  }

  /** The revision rises with everything that clients can see of the plan. */
  #revise(wobbaId: string): number {
    const content = JSON.stringify(this.#content(wobbaId));
    const plan = this.#plan(wobbaId);
    if (this.#told.get(wobbaId) === content) return plan.revision;
    this.#told.set(wobbaId, content);
    this.store.set(keyOf(wobbaId), { ...plan, revision: plan.revision + 1 });
    return plan.revision + 1;
  }

  #plan(wobbaId: string): Plan {
    return this.store.get<Plan>(keyOf(wobbaId)) ?? { revision: 0, todos: [] };
  }

  #mainThreadOf(wobbaId: string): string {
    const persona = this.personas.list().find(({ id }) => id === wobbaId);
    if (!persona) throw new OperationError('wobba not found');
    return persona.mainThreadId;
  }
}

function isDone({ todoStatus }: Pick<Todo, 'todoStatus'>): boolean {
  return todoStatus === 'completed';
}

/** One that was put aside can be asked for again after it has expired. */
function isOpen({ status, later }: Card): boolean {
  return status === 'pending' || (status === 'expired' && later);
}

function workItemCard(card: Card, mainThreadId: string) {
  const { id, version, kind, status, sessionId, later, blocking, title, createdAtMs, answer, options } = card;
  const chosen = options?.filter((option) => answer?.choiceIds.includes(option.id)).map(({ label }) => label);
  // An answer to a question reads "question=option".
  const picked = answer?.choiceIds.map((choice) => choice.slice(choice.indexOf('=') + 1)) ?? [];
  return {
    cardId: id,
    version,
    kind,
    status,
    threadId: sessionId === mainThreadId ? null : sessionId,
    open: isOpen(card),
    later,
    parked: false,
    blocking,
    title,
    createdAtMs,
    attachments: [],
    ...(answer && {
      answer: [...(chosen?.length ? chosen : picked), answer.note].filter(Boolean).join(', '),
      answerChoiceIds: answer.choiceIds,
    }),
  };
}
