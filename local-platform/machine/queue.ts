import type { RecordStore } from '../contract';
import type { OutboxMessage } from './messages';

const KEY_PREFIX = 'machine/queue/';

/** The messages that wait until the agent of their conversation is free, as the clients sent them. */
export class MessageQueue {
  constructor(private readonly store: RecordStore) {}

  list(sessionId: string): OutboxMessage[] {
    return this.store.get<OutboxMessage[]>(KEY_PREFIX + sessionId) ?? [];
  }

  has(sessionId: string, id: string): boolean {
    return this.list(sessionId).some((message) => message.id === id);
  }

  add(sessionId: string, message: OutboxMessage): void {
    if (!this.has(sessionId, message.id)) this.#save(sessionId, [...this.list(sessionId), message]);
  }

  /** Merges new fields into a waiting message. */
  update(sessionId: string, change: Partial<OutboxMessage> & { id: string }): void {
    this.#save(
      sessionId,
      this.list(sessionId).map((message) => (message.id === change.id ? { ...message, ...change } : message)),
    );
  }

  /** Removes and returns a message. Returns nothing when it is no longer in the queue. */
  remove(sessionId: string, id: string): OutboxMessage | undefined {
    const messages = this.list(sessionId);
    const message = messages.find((waiting) => waiting.id === id);
    if (message)
      this.#save(
        sessionId,
        messages.filter((waiting) => waiting !== message),
      );
    return message;
  }

  #save(sessionId: string, messages: OutboxMessage[]): void {
    if (messages.length > 0) this.store.set(KEY_PREFIX + sessionId, messages);
    else this.store.delete(KEY_PREFIX + sessionId);
  }

  clear(sessionId: string): void {
    this.store.delete(KEY_PREFIX + sessionId);
  }
}
