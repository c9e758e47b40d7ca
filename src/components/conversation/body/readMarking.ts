/** Marks the replies of a conversation as read. A mark that failed waits for a reason to try again. */

export type ReadMarking = {
  /** The last reply of an unread conversation that the user can see, as its turn's id; undefined when there is none. */
  show(turnId: string | null | undefined): void;
  /** The user came back, or the connection did. */
  tryAgain(): void;
};

/** `markRead` answers false when the machine could not be told. */
export function createReadMarking(markRead: (turnId: string | null) => Promise<boolean>): ReadMarking {
  let shown: string | null | undefined;
  /**
   * Asked for just now, or in vain. While the request runs the conversation counts as read, and a failure makes it unread
   * again: without this it would be marked without end.
   */
  let asked: string | null | undefined;

  const mark = async () => {
    if (shown === undefined || shown === asked) return;
    const turnId = shown;
    asked = turnId;
    if ((await markRead(turnId)) && asked === turnId) asked = undefined;
  };
  return {
    show: (turnId) => {
      shown = turnId;
      void mark();
    },
    tryAgain: () => {
      asked = undefined;
      void mark();
    },
  };
}
