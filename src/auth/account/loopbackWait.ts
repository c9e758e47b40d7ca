/** The browser sign-in of the desktop: the system's browser comes back to a port on which the host listens. */
import { z } from 'zod';
import { invokeDesktopHost, streamDesktopHost } from '@/platform/desktopHost';
import { errorText } from '@/utils/errorText';
import { AbandonedSignIn, LocalizedAuthError } from './presentationError';

/** Reports its port, then answers with the URL of the first request for "/callback". */
const LISTEN_COMMAND = 'oauth_loopback_listen';
const CLOSE_COMMAND = 'oauth_loopback_close';
/** Long enough to create an account on the way. */
const LISTEN_MS = 600_000;

const ListeningSchema = z.object({ port: z.number() });

export type LoopbackReturn = { redirectUri: string; callbackUrl: string };

export async function waitForLoopbackOAuthCallback(
  openBrowser: (redirectUri: string) => Promise<void>,
  signal?: AbortSignal,
): Promise<LoopbackReturn> {
  const { port, returned } = await listen();
  const redirectUri = `http://127.0.0.1:${port}/callback`;
  try {
    if (signal?.aborted) throw new AbandonedSignIn();
    const callbackUrl = await new Promise((resolve, reject) => {
      signal?.addEventListener('abort', () => reject(new AbandonedSignIn()), {
        once: true,
      });
      returned.then(resolve, reject);
      openBrowser(redirectUri).catch(reject);
    });
    return { redirectUri, callbackUrl: String(callbackUrl) };
  } catch (failure) {
    // A listener that can't be closed times out by itself.
    invokeDesktopHost(CLOSE_COMMAND, { port }).catch(() => {});
    throw mapLoopbackWaitError(failure);
  }
}

export function mapLoopbackWaitError(failure: unknown): unknown {
  const timedOut = /loopback listener timed out/i.test(errorText(failure));
  return timedOut ? new LocalizedAuthError('callbackTimeout') : failure;
}

function listen(): Promise<{ port: number; returned: Promise<unknown> }> {
  return new Promise((resolve, reject) => {
    const returned = streamDesktopHost(LISTEN_COMMAND, { timeoutMs: LISTEN_MS }, (event) => {
      const listening = ListeningSchema.safeParse(event);
      if (listening.success) resolve({ port: listening.data.port, returned });
    });
    // These rejections have no effect once the port is known: the caller then awaits `returned` itself.
    const neverListened = (cause: unknown) => reject(new LocalizedAuthError('initFailed', cause));
    returned.then(neverListened, neverListened);
  });
}
