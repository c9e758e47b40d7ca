/** Marks the replies of a conversation as read. A mark that failed waits for a reason to try again. */

export type ReadMarking = {
  /**
   * Reports the last reply of an unread conversation that the user can see, by the id of its turn. Undefined if there
   * is none.
   */
  show(turnId: string | null | undefined): void;
  /** Call this when the user or the connection has come back. */
  tryAgain(): void;
};

/** `markRead` resolves with false if the request failed. */
export function createReadMarking(markRead: (turnId: string | null) => Promise<boolean>): ReadMarking {
  let shown: string | null | undefined;
  /**
   * The mark that was requested last, if it is still running or has failed. The conversation counts as read during the
   * request and as unread again after a failure: without this, the request would be repeated endlessly.
   */
  let requested: string | null | undefined;

  const mark = async () => {
    if (shown === undefined || shown === requested) return;
    const turnId = shown;
    requested = turnId;
    if ((await markRead(turnId)) && requested === turnId) requested = undefined;
  };
  return {
    show: (turnId) => {
      shown = turnId;
      void mark();
    },
    tryAgain: () => {
      requested = undefined;
      void mark();
    },
  };
}
