/** Runs an action that may also throw before it returns a promise. The caller gets the error. */
export async function whilePending(
  action: () => Promise<unknown>,
  setPending: (pending: boolean) => void,
): Promise<void> {
  setPending(true);
  try {
    await action();
  } finally {
    setPending(false);
  }
}
