import { AuthExpiredError } from '@/auth/refreshExchange';
import { backoff } from '@/utils/backoff';
import { captureAccount } from '../server/captureAccount';
import { NotAuthenticatedError } from './authedFetch';

/**
 * `backoff` for requests of the signed-in account: it never retries as another account, at another server or after the
 * sign-in has ended.
 */
export function accountBackoff<T>(
  attempt: () => Promise<T>,
  isFinal: (error: unknown) => boolean = () => false,
): Promise<T> {
  const isSameAccount = captureAccount();
  return backoff(
    async () => {
      if (!isSameAccount()) throw new NotAuthenticatedError();
      return attempt();
    },
    (error) => error instanceof NotAuthenticatedError || error instanceof AuthExpiredError || isFinal(error),
  );
}
