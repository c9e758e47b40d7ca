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
  /** The question that the thread has for the user. */
  ask?: string;
  /**
   * The order matters: the last of these threads that still exists decides whether the item awaits
   * review.
   */
  threadIds: string[];
  createdAtMs: number;
  updatedAtMs: number;
};

type Plan = {
  revision: number;
  todos: Todo[];
  /** The threads of removed items, which no longer belong to any item. */
  dropped?: string[];
};
/**
 * Derived from what `threads` returns, so a field added there reaches the items without a second
 * declaration.
 */
type Thread = ReturnType<WorkPlans['threads']>[number];

/**
 * The cards are listed with one request per status, so they come grouped in this order.
 */
const CARD_STATUSES = ['pending', 'answered', 'expired', 'withdrawn'];
/** The plan's names for the states of threads. A thread that waits for an answer counts as working too. */
const THREAD_STATES = new Map([
  ['done', 'handed_back'],
  ['waiting', 'running'],
]);

const keyOf = (wobbaId: string) => `machine/plan/${wobbaId}`;

/** The work items of each persona, with the threads that work on them and the cards that these have raised. */
export class WorkPlans {
  /** The content that clients last received of each persona's plan. */
  #announced = new Map<string, string>();

  constructor(
    private readonly store: RecordStore,
    private readonly sessions: SessionBook,
    private readonly personas: Personas,
    private readonly cards: Cards,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {}

  /** The whole plan without the items that were done long ago. */
  head(wobbaId: string, doneLimit: number) {
    // The items arrive with the unfinished ones first in plan order, then the completed ones with
    // the latest update first. Cutting `done` at the limit therefore drops the oldest. With 25
    // completed items and a limit of 10, the head holds 10 of them and the cursor "10", from which
    // `page` continues.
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
    // A cursor is simply the index of the next entry, written as a string, and null starts at 0.
    // With 25 entries and a limit of 10, cursor "20" gives entries 20 to 24; `end` is then 30,
    // which is not below 25, so the next cursor is null.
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

  /**
   * The caller's fields are spread last, so they replace the generated id, status and times. All
   * items of one call share the same default time.
   */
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

  /** Takes over the plan that a persona's agent has written. Items that it leaves out stay. */
  write(sessionId: string, plan: readonly PlanItem[]): void {
    const wobbaId = this.personas.ownerOf(sessionId);
    // Only the main thread may write the plan; a plan from another thread of the persona is
    // ignored without an error.
    if (this.#mainThreadOf(wobbaId) !== sessionId) return;
    const now = this.clock.now();
    this.#change(wobbaId, (todos) => {
      // A map keeps the place of a key that is set again. Existing items therefore hold their
      // position and new ones go to the end: with A and B stored, writing B and C gives A, B, C.
      const todosById = new Map(todos.map((todo) => [todo.todoId, todo]));
      for (const { id, content, status } of plan) {
        // Spreading the earlier item keeps its note, threads and creation time, which a `PlanItem`
        // written here does not supply. The update time moves even if title and status stay the
        // same.
        const earlier = todosById.get(id) ?? { threadIds: [], createdAtMs: now };
        todosById.set(id, { ...earlier, todoId: id, title: content, todoStatus: status, updatedAtMs: now });
      }
      return [...todosById.values()];
    });
  }

  /** Removes an item and withdraws its open cards. Returns the threads that worked on it. */
  remove(wobbaId: string, todoId: string): string[] {
    const item = this.#content(wobbaId).items.find((todo) => todo.todoId === todoId);
    if (!item) throw new OperationError('todo not found');
    for (const { cardId, open } of item.cards) if (open) this.cards.withdraw(cardId);
    const threadIds = item.threads.map(({ threadId }) => threadId);
    // Read after the withdrawals, so that the write below starts from the plan as it stands then.
    const plan = this.#plan(wobbaId);
    // Stored before `#change`, which reads the plan again and carries `dropped` along. The single
    // announcement that follows then shows the item gone and its threads, unless running or linked
    // to another item, as closed.
    this.store.set(keyOf(wobbaId), { ...plan, dropped: [...(plan.dropped ?? []), ...threadIds] });
    this.#change(wobbaId, (todos) => todos.filter((todo) => todo.todoId !== todoId));
    return threadIds;
  }

  /** Reports the plan to which the conversation belongs, if anything in it has changed. */
  noteChange(sessionId: string): void {
    if (this.sessions.has(sessionId)) this.#announce(this.personas.ownerOf(sessionId));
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
    // Open threads come from the personas and closed ones from archived sessions. A status without
    // an entry in the map passes through unchanged.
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
    // One request per status. The filter receives the id of the main thread, not that of the
    // persona.
    const cards = CARD_STATUSES.flatMap((status) => this.cards.list({ status, wobbaId: main }).cards);
    // Holds thread ids and card ids together. It is filled while the items are built, so the
    // unlinked part must be computed after them.
    const linked = new Set<string>();
    const { todos, dropped = [] } = this.#plan(wobbaId);
    const items = todos.map((todo, planIndex) => {
      // `seq` is the position in `threadIds`, counted before missing threads are left out: if the
      // second of three is gone, the others keep 0 and 2.
      const own = todo.threadIds.flatMap((id, seq): (Thread & { seq: number })[] => {
        const thread = threads.get(id);
        return thread ? [{ ...thread, seq }] : [];
      });
      const raised = cards.filter((card) => todo.threadIds.includes(card.sessionId));
      for (const { threadId } of own) linked.add(threadId);
      for (const { id } of raised) linked.add(id);
      // Only the last remaining thread counts. An earlier thread that was handed back does not put
      // the item up for review while a later one still runs.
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
    this.#announce(wobbaId);
  }

  #announce(wobbaId: string): void {
    const { revision } = this.#plan(wobbaId);
    // The stored revision is read before this call, since `#revise` may raise it. Equal numbers
    // mean that nothing visible changed, and no event is sent.
    const revised = this.#revise(wobbaId);
    if (revised > revision) this.events.workItemsChanged(wobbaId, revised);
  }

  /** The revision rises with every change that clients can see. */
  #revise(wobbaId: string): number {
    // The content leaves out the revision itself; otherwise every rise would count as another
    // change. The remembered copy lives only in memory, so the first call for a persona in a new
    // instance raises the revision.
    const content = JSON.stringify(this.#content(wobbaId));
    const plan = this.#plan(wobbaId);
    if (this.#announced.get(wobbaId) === content) return plan.revision;
    this.#announced.set(wobbaId, content);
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

/** An expired card that the user postponed still counts, since its question can be asked again. */
function isOpen({ status, later }: Card): boolean {
  return status === 'pending' || (status === 'expired' && later);
}

function workItemCard(card: Card, mainThreadId: string) {
  const { id, version, kind, status, sessionId, later, blocking, title, createdAtMs, answer, options } = card;
  // Labels win over raw choice ids. If there are no options, or none matches, the text after "="
  // is used: "size=Large" gives "Large", and a choice without "=" stays whole because `indexOf`
  // returns -1 and the slice starts at 0.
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
