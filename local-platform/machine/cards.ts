import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../contract';
import type { Clock } from './clock';
import type { MachineEvents } from './events';

export type CardAnswer = { choiceIds: string[]; note: string | null; answeredBy: string };

/** What a card asks. */
export type CardRequest = {
  kind: 'question' | 'permission' | 'confirm';
  title: string;
  rationale?: string;
  /** The answers to a permission; the other kinds have theirs in every client. */
  options?: { id: string; label: string }[];
  fact: Record<string, unknown>;
};

export type Card = {
  id: string;
  version: number;
  kind: CardRequest['kind'];
  status: 'pending' | 'answered' | 'withdrawn';
  sessionId: string;
  sourceMachineId: string;
  createdAtMs: number;
  title: string;
  proposal?: { rationale: string };
  options?: { id: string; label: string }[];
  facts: { kind: string; label: string; value: unknown }[];
  answer?: CardAnswer;
};

const keyOf = (cardId: string) => `machine/cards/${cardId}`;

/** Decision cards. One is pending for as long as the turn that raised it waits; settled ones are kept. */
export class Cards {
  #pending = new Map<string, { card: Card; settle: (answer: CardAnswer | null) => void }>();

  constructor(
    private readonly store: RecordStore,
    private readonly machineId: string,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {}

  pending(): Card[] {
    return [...this.#pending.values()].map(({ card }) => card);
  }

  get(cardId: string): Card {
    const card = this.#pending.get(cardId)?.card ?? this.store.get<Card>(keyOf(cardId));
    if (!card) throw new OperationError('card not found');
    return card;
  }

  /** The answer is null when the turn was stopped first. */
  raise(sessionId: string, { kind, title, rationale, options, fact }: CardRequest, signal: AbortSignal) {
    const id = randomUUID();
    const card: Card = {
      id,
      version: 1,
      kind,
      status: 'pending',
      sessionId,
      sourceMachineId: this.machineId,
      createdAtMs: this.clock.now(),
      title,
      ...(rationale && { proposal: { rationale } }),
      ...(options && { options }),
      facts: [{ kind, label: '', value: { ...fact, ...(kind === 'question' && { questionId: id }) } }],
    };
    const withdraw = () => this.#settle(id, null);
    signal.addEventListener('abort', withdraw, { once: true });
    const answer = new Promise<CardAnswer | null>((settle) => this.#pending.set(id, { card, settle }));
    this.events.cardChanged('created', card);
    return { cardId: id, answer: answer.finally(() => signal.removeEventListener('abort', withdraw)) };
  }

  answer(cardId: string, answer: CardAnswer): Card {
    if (this.get(cardId).status !== 'pending') throw new OperationError('card is no longer pending');
    this.#settle(cardId, answer);
    return this.get(cardId);
  }

  #settle(cardId: string, answer: CardAnswer | null): void {
    const open = this.#pending.get(cardId);
    if (!open) return;
    const card: Card = {
      ...open.card,
      version: open.card.version + 1,
      ...(answer ? { status: 'answered', answer } : { status: 'withdrawn' }),
    };
    this.#pending.delete(cardId);
    this.store.set(keyOf(cardId), card);
    this.events.cardChanged(card.status, card);
    open.settle(answer);
  }
}
