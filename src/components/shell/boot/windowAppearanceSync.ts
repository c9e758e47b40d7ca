/**
 * Applies one value at a time, and skips all but the latest of those that arrive meanwhile. All callers
 * during a run share its promise, which rejects with the run's last failure.
 */
export function createWindowAppearanceSync<Value>(
  apply: (value: Value) => Promise<unknown>,
): (value: Value) => Promise<void> {
  let pending: { value: Value } | null = null;
  let run: Promise<void> | null = null;

  const applyAll = async () => {
    const failures: unknown[] = [];
    while (pending) {
      const { value } = pending;
      pending = null;
      await apply(value).catch((error) => failures.push(error));
    }
    run = null;
    if (failures.length > 0) throw failures.at(-1);
  };

  return (value) => {
    pending = { value };
    run ??= applyAll();
    return run;
  };
}
