import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../contract';
import type { Clock } from './clock';
import type { MachineEvents } from './events';

export type CardAnswer = { choiceIds: string[]; note: string | null; answeredBy: string };

export type CardKind = 'question' | 'permission' | 'confirm' | 'secret' | 'suggestion' | 'handoff';

/** The content of a new card. */
export type CardRequest = {
  kind: CardKind;
  title: string;
  rationale?: string;
  /** The choices for a permission or a suggestion. Clients know those of the other kinds. */
  options?: { id: string; label: string }[];
  fact: Record<string, unknown>;
  /** The card expires when nobody has answered within this time. */
  withinMs?: number;
};

export type Card = {
  id: string;
  version: number;
  kind: CardKind;
  status: 'pending' | 'answered' | 'expired' | 'invalidated' | 'withdrawn';
  sessionId: string;
  /** The main conversation of the persona to which the session belongs. */
  wobbaId: string | null;
  sourceMachineId: string;
  later: boolean;
  blocking: boolean;
  createdAtMs: number;
  deadlineMs?: number;
  title: string;
  proposal?: { rationale: string };
  options?: { id: string; label: string }[];
  facts: { kind: string; label: string; value: unknown }[];
  answer?: CardAnswer;
};

/** How a card ended for the turn that raised it. A shelved card stays open without the turn. */
export type CardOutcome =
  { kind: 'answered'; answer: CardAnswer } | { kind: 'shelved' | 'expired' | 'withdrawn' };

export type CardFilter = {
  status: string;
  cursor?: string | null;
  limit?: number;
  /** The main conversation of a persona, or any conversation. */
  wobbaId?: string | null;
  includeLater?: boolean;
  laterOnly?: boolean;
};

const KEY_PREFIX = 'machine/cards/';
const PAGE_CARDS = 100;

/**
 * Decision cards. Each one waits together with the turn that raised it. Once the user has shelved it, it stays open
 * without a deadline.
 */
export class Cards {
  readonly #cards: Map<string, Card>;
  #waiting = new Map<string, (outcome: CardOutcome) => void>();
  #closed = new AbortController();

  constructor(
    private readonly store: RecordStore,
    private readonly machineId: string,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {
    this.#cards = new Map(store.entries<Card>(KEY_PREFIX).map(([, card]) => [card.id, card]));
    for (const card of this.pending()) {
      // The turn ended when the machine was last closed.
      if (!card.later) this.#save({ ...card, status: 'withdrawn' });
      else void this.#expire(card);
    }
  }

  pending(): Card[] {
    return [...this.#cards.values()].filter(({ status }) => status === 'pending');
  }

  /** Returns one page of cards, the newest first. */
  list({ status, cursor, limit = PAGE_CARDS, wobbaId, includeLater = true, laterOnly = false }: CardFilter) {
    const start = Number(cursor ?? 0);
    const cards = [...this.#cards.values()].filter(
      (card) =>
        card.status === status &&
        (!wobbaId || card.wobbaId === wobbaId || card.sessionId === wobbaId) &&
        (card.later ? includeLater : !laterOnly),
    );
    const end = start + limit;
    return {
      cards: cards
        .reverse()
        .sort((a, b) => b.createdAtMs - a.createdAtMs)
        .slice(start, end),
      hasMore: cards.length > end,
      ...(cards.length > end && { nextCursor: String(end) }),
    };
  }

  get(cardId: string): Card {
    const card = this.#cards.get(cardId);
    if (!card) throw new OperationError(`card ${cardId} not found`);
    return card;
  }

  raise(sessionId: string, wobbaId: string | null, request: CardRequest, signal: AbortSignal) {
    const { kind, title, rationale, options, fact, withinMs } = request;
    const id = randomUUID();
    const createdAtMs = this.clock.now();
    const card: Card = {
      id,
      version: 0,
      kind,
      status: 'pending',
      sessionId,
      wobbaId,
      sourceMachineId: this.machineId,
      later: false,
      blocking: withinMs !== undefined,
      createdAtMs,
      ...(withinMs !== undefined && { deadlineMs: createdAtMs + withinMs }),
      title,
      ...(rationale && { proposal: { rationale } }),
      ...(options && { options }),
      facts: [{ kind, label: '', value: { ...fact, ...(kind === 'question' && { questionId: id }) } }],
    };
    const withdraw = () => this.withdraw(id);
    signal.addEventListener('abort', withdraw, { once: true });
    const outcome = new Promise<CardOutcome>((settle) => this.#waiting.set(id, settle));
    this.#change(card, 'created');
    void this.#expire(card);
    return { cardId: id, outcome: outcome.finally(() => signal.removeEventListener('abort', withdraw)) };
  }

  /** Also returns whether a turn was still waiting for the answer. */
  answer(cardId: string, answer: CardAnswer): { card: Card; wasAwaited: boolean } {
    const card = this.#change({ ...this.#open(cardId), status: 'answered', answer }, 'answered');
    return { card, wasAwaited: this.#release(cardId, { kind: 'answered', answer }) };
  }

  /** The turn goes on without the answer. */
  shelve(cardId: string): Card {
    const card = this.#change({ ...this.#open(cardId), later: true }, 'later');
    this.#release(cardId, { kind: 'shelved' });
    return card;
  }

  /** Repeats the question of an expired card on a new one. */
  refresh(cardId: string): Card {
    const expired = this.get(cardId);
    if (expired.status !== 'expired') throw new OperationError('card is not expired');
    const createdAtMs = this.clock.now();
    const { deadlineMs } = expired;
    const again: Card = {
      ...expired,
      id: randomUUID(),
      version: 0,
      status: 'pending',
      createdAtMs,
      ...(deadlineMs !== undefined && { deadlineMs: createdAtMs + (deadlineMs - expired.createdAtMs) }),
    };
    const replaced = this.#change({ ...expired, status: 'invalidated' }, 'refreshed');
    this.#change(again, 'created');
    void this.#expire(again);
    return replaced;
  }

  withdraw(cardId: string): void {
    const card = this.get(cardId);
    if (card.status !== 'pending') return;
    this.#change({ ...card, status: 'withdrawn' }, 'withdrawn');
    this.#release(cardId, { kind: 'withdrawn' });
  }

  close(): void {
    this.#closed.abort();
  }

  async #expire({ id, deadlineMs }: Card): Promise<void> {
    if (deadlineMs === undefined) return;
    await this.clock.sleep(deadlineMs - this.clock.now(), this.#closed.signal);
    const card = this.get(id);
    if (this.#closed.signal.aborted || card.status !== 'pending') return;
    this.#change({ ...card, status: 'expired' }, 'expired');
    this.#release(id, { kind: 'expired' });
  }

  #open(cardId: string): Card {
    const card = this.get(cardId);
    if (card.status !== 'pending') throw new OperationError('card is no longer pending');
    return card;
  }

  #release(cardId: string, outcome: CardOutcome): boolean {
    this.#waiting.get(cardId)?.(outcome);
    return this.#waiting.delete(cardId);
  }

  #change(card: Card, action: string): Card {
    const changed = this.#save(card);
    this.events.cardChanged(action, changed);
    return changed;
  }

  #save(card: Card): Card {
    const changed = { ...card, version: card.version + 1 };
    this.#cards.set(card.id, changed);
    this.store.set(KEY_PREFIX + card.id, changed);
    return changed;
  }
}
