/** Fetches the balance with which the account pays for managed models. */
import { z } from 'zod';
import { lenient } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { accountBackoff } from './accountBackoff';
import { authedFetch } from './authedFetch';

const BalanceSchema = z.object({
  balanceYuan: z.number(),
  /** The totals of all payments and of all costs. */
  totalTopUp: lenient(z.number()),
  totalUsed: lenient(z.number()),
});

export type BalanceStatus = z.infer<typeof BalanceSchema>;

class HttpStatusError extends Error {
  constructor(readonly status: number) {
    super(`balance/status: ${status}`);
  }
}

export async function fetchBalanceStatus(): Promise<BalanceStatus> {
  const url = `${requireServerUrl()}/v1/balance/status`;
  return accountBackoff(
    async () => {
      const response = await authedFetch(url);
      if (!response.ok) throw new HttpStatusError(response.status);
      return BalanceSchema.parse(await response.json());
    },
    // The server has understood the request and refuses it, so that a retry would change nothing.
    (error) => error instanceof HttpStatusError && error.status < 500,
  );
}
