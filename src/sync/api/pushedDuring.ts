/**
 * Keeps what is pushed while a list loads. The list may have been read before those changes, so they are applied again
 * after it.
 */
export function createPushedDuring<Change>() {
  const running = new Set<Change[]>();
  return {
    note(changes: readonly Change[]): void {
      for (const pushed of running) pushed.push(...changes);
    },
    async load<T>(read: () => Promise<T>): Promise<{ answer: T; pushed: readonly Change[] }> {
      const pushed: Change[] = [];
      running.add(pushed);
      try {
        return { answer: await read(), pushed };
      } finally {
        running.delete(pushed);
      }
    },
  };
}
