/**
 * Runs work such as a poll once for each key, for as long as anyone needs it. Returns the function that retains a key, which returns the one that releases it.
 */
export function createSharedRuns(start: (key: string) => () => void): (key: string) => () => void {
  const runs = new Map<string, { holders: Set<object>; stop: () => void }>();
  return (key) => {
    const run = runs.get(key) ?? { holders: new Set(), stop: start(key) };
    runs.set(key, run);
    const holder = {};
    run.holders.add(holder);
    return () => {
      if (!run.holders.delete(holder) || run.holders.size > 0) return;
      runs.delete(key);
      run.stop();
    };
  };
}
