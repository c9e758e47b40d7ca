/** Sends the requests of the small account clients, with a few retries and uniform errors. */
import { isUnansweredChange } from '@/utils/rpcError';
import { getServerUrl } from '../server/serverConfig';
import { accountBackoff } from './accountBackoff';
import { authedFetch, NotAuthenticatedError } from './authedFetch';

export type ServerQuestion<T> = {
  /** By default GET, or POST with a body. */
  method?: 'DELETE';
  /** The change may be sent again though it may have been made. Plain reads always are. */
  repeatable?: boolean;
  /** The start of the error text, before the status. */
  failure: string;
  /** Sent as JSON; without it the request is a plain read. */
  body?: unknown;
  /** Turns certain refusals into a result, by their status. */
  refusals?: Readonly<Record<number, (answer: unknown) => T>>;
  /** Returns the result, or throws to have the request repeated. */
  read(answer: unknown): T;
};

export function askServer<T>(path: string, question: ServerQuestion<T>): Promise<T> {
  const { method, repeatable, failure, body, refusals, read } = question;
  const url = getServerUrl() + path;
  const request =
    body === undefined
      ? { method, repeatable }
      : {
          method: 'POST',
          repeatable,
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify(body),
        };
  return accountBackoff(async () => {
    const response = await authedFetch(url, request);
    if (response.ok) return read(await response.json());
    const readRefusal = refusals?.[response.status];
    // The body of a refusal may be a plain text.
    const answer: unknown = await response.json().catch(() => null);
    if (readRefusal) return readRefusal(answer);
    throw new Error(`${failure}: ${response.status}`);
  }, isUnansweredChange);
}

/** Like `askServer`, but resolves to `signedOut` when nobody is signed in. */
export async function askServerIfSignedIn<T>(
  path: string,
  question: ServerQuestion<T>,
  signedOut: T,
): Promise<T> {
  try {
    return await askServer(path, question);
  } catch (error) {
    if (error instanceof NotAuthenticatedError) return signedOut;
    throw error;
  }
}
