/** A sign-in belongs to the server at which it began: the user may choose another while it runs. */
import { getServerConfigGeneration } from '@/sync/server/serverConfig';

/** Returns a function that checks whether the server has been changed since. */
export function noteServer(): () => boolean {
  const generation = getServerConfigGeneration();
  return () => getServerConfigGeneration() !== generation;
}

/**
 * Hands the server's answer to `accept`, which stores tokens for whichever server is in force. False when there was
 * nothing to accept, or the server has been changed: its answer is then dropped, and so is any failure.
 */
export async function serverBoundSignIn<Answer>(
  request: () => Promise<Answer | null | undefined>,
  accept: (answer: Answer) => unknown,
): Promise<boolean> {
  const serverChanged = noteServer();
  try {
    const answer = await request();
    if (answer === null || answer === undefined || serverChanged()) return false;
    await accept(answer);
    return true;
  } catch (failure) {
    if (serverChanged()) return false;
    throw failure;
  }
}
