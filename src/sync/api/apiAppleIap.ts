/** Credit that was bought through the App Store: the server checks each transaction and credits the account. */
import { z } from 'zod';
import { lenient } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { authedFetch } from './authedFetch';

const TopUpCreditResultSchema = z.object({
  creditedYuan: z.number(),
  balanceYuan: z.number(),
  /** The transaction was credited before, and adds nothing now. */
  alreadyCredited: z.boolean().catch(false),
});
const RefusalSchema = z.object({ code: lenient(z.string()), error: lenient(z.string()) }).catch({});

export type TopUpCreditResult = z.infer<typeof TopUpCreditResultSchema>;

/** The server has checked the transaction and won't credit it. */
export class AppleIapRejectedError extends Error {
  override name = 'AppleIapRejectedError';

  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** These statuses refuse the request and not the transaction, which may be submitted again. */
const RETRIED_STATUS: ReadonlySet<number> = new Set([401, 408, 429]);

/** Fetches the token that ties a purchase to the signed-in account. */
export async function fetchAppleAccountToken(): Promise<string> {
  const response = await authedFetch(`${requireServerUrl()}/v1/iap/apple/account-token`, {
    method: 'POST',
    repeatable: true,
  });
  if (!response.ok) throw new Error(`iap/account-token: ${response.status}`);
  return z.object({ appAccountToken: z.string().min(1) }).parse(await response.json()).appAccountToken;
}

export async function submitAppleTransaction(signedTransaction: string): Promise<TopUpCreditResult> {
  const response = await authedFetch(`${requireServerUrl()}/v1/iap/apple/transactions`, {
    method: 'POST',
    repeatable: true,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ signedTransaction }),
  });
  const { ok, status } = response;
  if (ok) return TopUpCreditResultSchema.parse(await response.json());

  const answer = RefusalSchema.parse(await response.json().catch(() => null));
  const message = answer.error ?? `iap/transactions: ${status}`;
  if (status >= 400 && status < 500 && !RETRIED_STATUS.has(status)) {
    throw new AppleIapRejectedError(status, answer.code ?? 'http_error', message);
  }
  throw new Error(message);
}
