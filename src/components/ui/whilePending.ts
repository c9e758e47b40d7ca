/** Runs an action that may also fail before it returns its promise. The failure goes on to the caller. */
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
