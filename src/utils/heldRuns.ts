/**
 * Work that goes on for as long as anyone needs it, such as a poll: it runs once for each key, however many hold that. Gives
 * the function that holds a key, which gives the one that lets go.
 */
export function createHeldRuns(start: (key: string) => () => void): (key: string) => () => void {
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
