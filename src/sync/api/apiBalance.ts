/** Reads what is left of the money with which an account pays for managed models. */
import { z } from 'zod';
import { lenient } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { accountBackoff } from './accountBackoff';
import { authedFetch } from './authedFetch';

const BalanceSchema = z.object({
  balanceYuan: z.number(),
  /** All that was ever paid in, and spent. */
  totalTopUp: lenient(z.number()),
  totalUsed: lenient(z.number()),
});

export type BalanceStatus = z.infer<typeof BalanceSchema>;

/** The server has understood the request and refuses it, so that asking again changes nothing. */
class BalanceRefusal extends Error {}

export async function fetchBalanceStatus(): Promise<BalanceStatus> {
  const url = `${requireServerUrl()}/v1/balance/status`;
  return accountBackoff(
    async () => {
      const response = await authedFetch(url);
      const { ok, status } = response;
      if (ok) return BalanceSchema.parse(await response.json());
      const failure = `balance/status: ${status}`;
      throw status < 500 ? new BalanceRefusal(failure) : new Error(failure);
    },
    (error) => error instanceof BalanceRefusal,
  );
}
