/** Requests to the platform's server that carry the user's access token. */
import { AuthExpiredError } from '@/auth/refreshExchange';
import { ensureFreshAccess, forceRefresh } from '@/auth/tokenRefresh';
import { abortReason, createScopedAbort, raceWithSignal } from '@/net/abort';
import { type ChangeOptions, withLostAnswer, withLostResponse } from '@/net/lostAnswer';
import { bindResponseLifecycle, DEFAULT_HTTP_TIMEOUT_MS, type PublicFetchOptions } from '@/net/publicFetch';
import { captureAccount } from '../server/captureAccount';

export type AuthedFetchOptions = PublicFetchOptions &
  ChangeOptions & {
    /** Sent unchanged instead of the stored token, unless it is blank. */
    tokenOverride?: string;
  };

/** Distinguishes "not signed in" from every other failure. */
export class NotAuthenticatedError extends Error {
  override name = 'NotAuthenticatedError';

  constructor() {
    super('Not authenticated');
  }
}

/**
 * Resolves whatever the status. A refused token is renewed and the request sent once more. A change whose answer is lost,
 * or at which the server failed, may have been made: it fails as `UnansweredChange`.
 */
export async function authedFetch(url: string | URL, options: AuthedFetchOptions = {}): Promise<Response> {
  const {
    tokenOverride,
    repeatable,
    timeoutMs = DEFAULT_HTTP_TIMEOUT_MS,
    signal: parent,
    ...request
  } = options;
  const { signal, cleanup } = createScopedAbort(parent, timeoutMs);
  const isSameAccount = captureAccount();
  const send = (token: string) => {
    // After a wait the stored token may be another account's or another server's.
    if (!isSameAccount()) throw new NotAuthenticatedError();
    const headers = new Headers(request.headers);
    headers.set('Authorization', `Bearer ${token}`);
    return withLostResponse(raceWithSignal(fetch(url, { ...request, headers, signal }), signal), options);
  };
  try {
    if (signal?.aborted) throw abortReason(signal);
    const token = tokenOverride?.trim() ? tokenOverride : await raceWithSignal(ensureFreshAccess(), signal);
    if (!token) throw new NotAuthenticatedError();

    let response = await send(token);
    const renewed = response.status === 401 ? await renewedToken(signal) : null;
    if (renewed && renewed !== token) {
      // Cancelling the unread body of the refusal frees its connection.
      response.body?.cancel().catch(() => {});
      response = await send(renewed);
    }
    return bindResponseLifecycle(
      response,
      signal,
      cleanup,
      response.ok ? (body) => withLostAnswer(body, options) : undefined,
    );
  } catch (error) {
    cleanup();
    throw error;
  }
}

/** Doesn't look at the status: the body of a refusal is JSON as well. */
export async function authedJson(
  url: string | URL,
  options?: AuthedFetchOptions,
): Promise<{ response: Response; data: unknown }> {
  const response = await authedFetch(url, options);
  return { response, data: await response.json() };
}

/** Null when the token could not be renewed for now: the refusal then stands. */
async function renewedToken(signal: AbortSignal | undefined): Promise<string | null> {
  try {
    return (await raceWithSignal(forceRefresh(), signal))?.accessToken ?? null;
  } catch (error) {
    if (error instanceof AuthExpiredError || signal?.aborted) throw error;
    return null;
  }
}
