/** The secrets that agents request. They arrive sealed, and never appear in a conversation. */
import { randomUUID } from 'node:crypto';
import { OperationError } from '../contract';
import type { Card, Cards } from './cards';
import type { Clock } from './clock';
import type { MachineEvents } from './events';
import type { Personas } from './personas';
import { SealedInput } from './sealedInput';
import type { SessionBook } from './sessions';
import type { Vault } from './vault';

/**
 * What the agent states when it asks. The label and purpose are passed on unchanged in the prompt.
 */
export type SecretRequest = {
  label: string;
  purpose: string;
  /** The agent withdraws the request when nobody has answered within this time. */
  withdrawAfterMs?: number;
};

/**
 * How a request ended. The kind also serves as the name of the change that clients are told about.
 */
export type SecretOutcome =
  /** The agent only learns the length of the secret. */
  | { kind: 'received'; length: number }
  | { kind: 'declined'; reply: string | null }
  | { kind: 'expired' | 'withdrawn' };

type Place = { sessionId: string; machineId: string };
/**
 * The form in which clients see a request, whether it waits in memory or comes from a card. The
 * field durableRequest tells the two apart: it is true for cards.
 */
type Prompt = Place & {
  id: string;
  label: string;
  purpose: string;
  sink: 'vault' | 'ephemeral';
  name: string | null;
  createdAt: number;
  deadlineAt: number;
  durableRequest: boolean;
  ownerSessionId: string | null;
  wobbaId: string;
  ownerName: string | null;
  threadName: string | null;
  cardId: string | null;
};

/**
 * A waiting request, with the function that resolves the promise ask has returned.
 */
type Open = { prompt: Prompt; settle: (outcome: SecretOutcome) => void };

/**
 * 300,000 ms: the deadline shown to clients, and the time after which a request ends when the
 * agent gives no time of its own.
 */
const ANSWER_WITHIN_MS = 5 * 60_000;
const GONE = 'unknown or already answered prompt';

/**
 * Handles two kinds of request under one set of ids. Those made by ask live in the map below and
 * resolve a promise; the others are pending cards, whose card id is the prompt id. Most methods
 * first look in the map and treat an id that isn't there as a card.
 */
export class SecretPrompts {
  /** Requests without a card. They end with the turn that made them. */
  #open = new Map<string, Open>();
  /**
   * The purpose of a key is the id of the prompt for which it was issued, which submit compares.
   */
  #input = new SealedInput<string>();

  constructor(
    private readonly machineId: string,
    private readonly sessions: SessionBook,
    private readonly personas: Personas,
    private readonly cards: Cards,
    private readonly vault: Vault,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {}

  list(): Prompt[] {
    const ofCards = this.cards.pending().filter(({ kind }) => kind === 'secret');
    return [
      ...[...this.#open.values()].map(({ prompt }) => prompt),
      ...ofCards.map((card) => this.#ofCard(card)),
    ];
  }

  /**
   * Registers the request, announces it and returns a promise that settles once: through submit,
   * through cancel, or when the time is up or the turn is aborted.
   */
  async ask(sessionId: string, request: SecretRequest, signal: AbortSignal): Promise<SecretOutcome> {
    const { label, purpose, withdrawAfterMs = ANSWER_WITHIN_MS } = request;
    const createdAt = this.clock.now();
    const prompt: Prompt = {
      ...this.#owner(sessionId),
      id: randomUUID(),
      machineId: this.machineId,
      sessionId,
      label,
      purpose,
      sink: 'ephemeral',
      name: null,
      createdAt,
      deadlineAt: createdAt + ANSWER_WITHIN_MS,
      durableRequest: false,
      ownerSessionId: null,
      cardId: null,
    };
    // Aborted as soon as there is an outcome, so that the timer doesn't go on for an answered
    // request.
    const settled = new AbortController();
    const outcome = new Promise<SecretOutcome>((settle) => this.#open.set(prompt.id, { prompt, settle }));
    this.events.secretPromptChanged('created', prompt);
    const end = AbortSignal.any([signal, settled.signal]);
    void this.clock.sleep(withdrawAfterMs, end).then(() => {
      // Only the full default time counts as expired. With withdrawAfterMs at 60,000, or after an
      // abort of the turn, the outcome is withdrawn.
      const isExpired = withdrawAfterMs === ANSWER_WITHIN_MS && !signal.aborted;
      // An answer may have come first. Without this check, settling a second time would throw
      // inside a promise that nobody awaits.
      if (this.#open.has(prompt.id)) this.#settle(prompt.id, { kind: isExpired ? 'expired' : 'withdrawn' });
    });
    return outcome.finally(() => settled.abort());
  }

  /**
   * Tells a client whether the vault must be set up or unlocked before it can submit this secret.
   */
  preflight(promptId: string) {
    const { initialized, unlocked, legacyVaultAvailable } = this.vault.status();
    // The check of the prompt comes first, so an unknown id throws even while the vault is
    // unlocked.
    if (!this.#needsVault(promptId) || unlocked) return { state: 'ready', legacyVaultAvailable: false };
    return { state: initialized ? 'locked' : 'uninitialized', legacyVaultAvailable };
  }

  /**
   * Must come before submit, which needs the challenge id and a text sealed with the public key
   * from here.
   */
  begin(promptId: string) {
    this.#expectOpen(promptId);
    return this.#input.issue(promptId);
  }

  /** Returns the card that this has answered, if no turn was waiting for it any more. */
  async submit(promptId: string, challengeId: string, sealed: string): Promise<Card | null> {
    this.#expectOpen(promptId);
    const { text, purpose } = this.#input.open(challengeId, sealed);
    // A key issued for one prompt can't answer another. The challenge is used up by then, so the
    // client has to begin again.
    if (purpose !== promptId) throw new OperationError('This key is for another request.');
    if (this.#open.has(promptId)) {
      // Array.from counts code points rather than UTF-16 units: a letter and an emoji such as 😀
      // give 2, where text.length would give 3.
      this.#settle(promptId, { kind: 'received', length: Array.from(text).length });
      return null;
    }
    const { name } = this.#ofCard(this.cards.get(promptId));
    // Stored before the card is answered. If the vault refuses, the card stays pending and can be
    // answered with a new key.
    if (name) await this.vault.keep(name, text);
    return this.#answerCard(promptId, 'done', null);
  }

  /**
   * Declines the request. As with submit, a card comes back only when no turn was waiting for it.
   */
  cancel(promptId: string, reply: string | null): Card | null {
    this.#expectOpen(promptId);
    if (!this.#open.has(promptId)) return this.#answerCard(promptId, 'decline', reply);
    this.#settle(promptId, { kind: 'declined', reply });
    return null;
  }

  #answerCard(cardId: string, choice: string, note: string | null): Card | null {
    const answer = { choiceIds: [choice], note, answeredBy: 'human' };
    const { card, wasAwaited } = this.cards.answer(cardId, answer);
    // A waiting turn gets the answer through the cards, so the caller receives the card only when
    // it has to act on it itself.
    return wasAwaited ? null : card;
  }

  /**
   * The single way out of the map. The entry is deleted before the event and the promise, so a
   * listener that calls list no longer finds the prompt.
   */
  #settle(id: string, outcome: SecretOutcome): void {
    const open = this.#open.get(id);
    if (!open) throw new OperationError(GONE);
    this.#open.delete(id);
    this.events.secretPromptChanged(outcome.kind, open.prompt);
    open.settle(outcome);
  }

  #expectOpen(promptId: string): void {
    const isPending = this.cards.pending().some(({ id }) => id === promptId);
    if (!this.#open.has(promptId) && !isPending) throw new OperationError(GONE);
  }

  #needsVault(promptId: string): boolean {
    this.#expectOpen(promptId);
    // Requests from ask are ephemeral, so only a card can need the vault.
    return !this.#open.has(promptId) && this.#ofCard(this.cards.get(promptId)).sink === 'vault';
  }

  #ofCard({ id, sessionId, title, facts, createdAtMs, deadlineMs, proposal }: Card): Prompt {
    // The first fact of a card may be an object with the name and sink of the secret. With a plain
    // value or no facts, the defaults below remain.
    const fact = facts[0]?.value;
    const { name, sink } = {
      name: null,
      sink: 'ephemeral',
      ...(fact && typeof fact === 'object' ? fact : {}),
    };
    // The fact has no checked type, so a sink other than vault becomes ephemeral and a name that
    // isn't a string becomes null. A card without a deadline gets the largest safe integer, which
    // keeps deadlineAt a number.
    return {
      ...this.#owner(sessionId),
      id,
      machineId: this.machineId,
      sessionId,
      label: title,
      purpose: proposal?.rationale ?? '',
      sink: sink === 'vault' ? 'vault' : 'ephemeral',
      name: typeof name === 'string' ? name : null,
      createdAt: createdAtMs,
      deadlineAt: deadlineMs ?? Number.MAX_SAFE_INTEGER,
      durableRequest: true,
      cardId: id,
    };
  }

  /**
   * The thread name is null when the session is itself the main conversation of its persona.
   */
  #owner(sessionId: string) {
    const ownerSessionId = this.personas.mainThreadOf(sessionId);
    const wobbaId = this.personas.ownerOf(sessionId);
    return {
      ownerSessionId,
      wobbaId,
      ownerName: this.personas.list().find(({ id }) => id === wobbaId)?.name ?? null,
      threadName: ownerSessionId === sessionId ? null : this.sessions.view(sessionId).metadata.name,
    };
  }
}
