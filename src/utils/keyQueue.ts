/** Runs the operations on one key strictly one after another; different keys do not wait for each other. */
export function createKeyQueue() {
  const last = new Map<string, Promise<void>>();
  return {
    run<T>(key: string, operation: () => Promise<T>): Promise<T> {
      const result = (last.get(key) ?? Promise.resolve()).then(operation);
      const forget = () => {
        if (last.get(key) === settled) last.delete(key);
      };
      const settled: Promise<void> = result.then(forget, forget);
      last.set(key, settled);
      return result;
    },
    /** Waits for what is queued on the key now. Never rejects, since a failure goes to its own caller. */
    async settled(key: string): Promise<void> {
      await last.get(key);
    },
    async allSettled(): Promise<void> {
      await Promise.all(last.values());
    },
    keys(): string[] {
      return [...last.keys()];
    },
  };
}
