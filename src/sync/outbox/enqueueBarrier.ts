/**
 * Settles the race between a message's call to its machine's queue and its withdrawal. Either may begin while the other
 * runs, also from a conversation that was closed and opened again meanwhile.
 */

/** "unsent": the machine never receives the message. "failed": it may or may not have it. */
export type EnqueueOutcome = 'unsent' | 'failed' | 'answered';

type Enqueue = { withdraw: () => void; outcome: Promise<EnqueueOutcome> };

export function createEnqueueBarrier() {
  const running = new Map<string, Enqueue>();
  const keyOf = (sessionId: string, messageId: string) => `${sessionId}\u0000${messageId}`;

  return {
    /**
     * Resolves with null once the message is withdrawn, however the call ended: the withdrawal then decides what
     * becomes of it.
     * @param call checks `mayBegin` right before it sends a request, also before each retry
     */
    async trackEnqueue<Answer>(
      sessionId: string,
      messageId: string,
      call: (mayBegin: () => boolean) => Promise<Answer>,
    ): Promise<Answer | null> {
      const key = keyOf(sessionId, messageId);
      let isWithdrawn = false;
      let hasBegun = false;
      let settle: (outcome: EnqueueOutcome) => void = () => {};
      const enqueue: Enqueue = {
        outcome: new Promise((resolve) => {
          settle = resolve;
        }),
        withdraw: () => {
          isWithdrawn = true;
          if (!hasBegun) settle('unsent');
        },
      };
      running.set(key, enqueue);
      try {
        const answer = await call(() => {
          hasBegun ||= !isWithdrawn;
          return !isWithdrawn;
        });
        settle('answered');
        return isWithdrawn ? null : answer;
      } catch (error) {
        settle('failed');
        if (isWithdrawn) return null;
        throw error;
      } finally {
        if (running.get(key) === enqueue) running.delete(key);
      }
    },

    /** Prevents a call that has not begun, and waits for one that has. */
    async claimWithdrawn(sessionId: string, messageId: string): Promise<EnqueueOutcome> {
      const enqueue = running.get(keyOf(sessionId, messageId));
      enqueue?.withdraw();
      return enqueue ? enqueue.outcome : 'answered';
    },
  };
}
