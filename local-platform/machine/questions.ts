/*
 * Holds the open questions in memory, each with the function that resolves the promise its asker
 * awaits. `ask` registers a question, announces it and starts a loop that watches the deadline. An
 * answer, a dismissal, the deadline or the end of the turn settles it, whichever comes first.
 * Settling removes the question, so a later attempt fails with an error.
 */
import { randomUUID } from 'node:crypto';
import { OperationError } from '../contract';
import type { Clock } from './clock';
import type { MachineEvents } from './events';

export type QuestionItem = {
  id: string;
  header: string;
  question: string;
  multiSelect: boolean;
  recommended: string;
  options: { label: string; description: string }[];
};

export type Question = {
  id: string;
  machineId: string;
  sessionId: string;
  questions: QuestionItem[];
  createdAt: number;
  deadlineAt: number;
  held: boolean;
};

export type ItemAnswer = { selected: string[]; other: string | null; note: string | null };

export type QuestionOutcome =
  | { kind: 'answered'; answers: Record<string, ItemAnswer> }
  | { kind: 'dismissed'; reply: string | null }
  | { kind: 'expired' };

const ANSWER_WITHIN_MS = 5 * 60_000;
const HOLD_MS = 30 * 60_000;

type Open = { question: Question; settle: (outcome: QuestionOutcome) => void };

/** Questions that an agent asks outside its tool calls. Each one ends with the turn that asked it. */
export class Questions {
  #open = new Map<string, Open>();

  constructor(
    private readonly machineId: string,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {}

  list(): Question[] {
    return [...this.#open.values()].map(({ question }) => question);
  }

  async ask(sessionId: string, items: QuestionItem[], signal: AbortSignal): Promise<QuestionOutcome> {
    const createdAt = this.clock.now();
    const question: Question = {
      id: randomUUID(),
      machineId: this.machineId,
      sessionId,
      questions: items,
      createdAt,
      deadlineAt: createdAt + ANSWER_WITHIN_MS,
      held: false,
    };
    // Ends the waiting loop once the question is settled. Otherwise it would sleep on until the
    // deadline of a question that is gone.
    const settled = new AbortController();
    const outcome = new Promise<QuestionOutcome>((settle) => {
      // The promise runs this function at once, so the question is registered before the event
      // goes out and the loop looks for it.
      this.#open.set(question.id, { question, settle });
    });
    this.events.questionChanged('created', question);
    void this.#expire(question.id, AbortSignal.any([signal, settled.signal]));
    return outcome.finally(() => settled.abort());
  }

  answer(id: string, answers: Record<string, ItemAnswer>): void {
    this.#settle(id, { kind: 'answered', answers });
  }

  dismiss(id: string, reply: string | null): void {
    this.#settle(id, { kind: 'dismissed', reply });
  }

  /** Gives the user more time, and returns the new deadline. */
  hold(id: string): number {
    const open = this.#find(id);
    // The time counts from now and isn't added to the old deadline. A question held in minute 4
    // ends in minute 34: the loop still wakes in minute 5, finds 29 minutes left and sleeps again.
    open.question = { ...open.question, held: true, deadlineAt: this.clock.now() + HOLD_MS };
    this.events.questionChanged('held', open.question);
    return open.question.deadlineAt;
  }

  /** Waits for the deadline, which `hold` may move. A stopped turn ends the question at once. */
  async #expire(id: string, signal: AbortSignal): Promise<void> {
    for (;;) {
      const open = this.#open.get(id);
      // Already answered or dismissed, so settling it again would throw.
      if (!open) return;
      const left = open.question.deadlineAt - this.clock.now();
      if (left <= 0 || signal.aborted) break;
      await this.clock.sleep(left, signal);
    }
    this.#settle(id, { kind: 'expired' });
  }

  #settle(id: string, outcome: QuestionOutcome): void {
    const { question, settle } = this.#find(id);
    // Removed before the event and the asker's continuation, so neither finds it in `list` any
    // more.
    this.#open.delete(id);
    this.events.questionChanged(outcome.kind, question);
    settle(outcome);
  }

  #find(id: string): Open {
    const open = this.#open.get(id);
    if (!open) throw new OperationError('question not found');
    return open;
  }
}
