/**
 * Pays for hosted machines. A payment whose answer was lost may have gone through, and a user who is shown a failure would
 * pay twice. So its outcome is looked up first.
 */
import { AuthExpiredError } from '@/auth/refreshExchange';
import { pause } from '@/utils/pause';
import { balanceNews } from '../account/balanceNews';
import type { HostedMachine } from '../machines/hostedMachines';
import { captureAccount } from '../server/captureAccount';
import { fetchBalanceStatus } from './apiBalance';
import {
  expandHostedMachineDisk,
  fetchHostedMachines,
  HostedMachineApiError,
  type HostedPurchase,
  type HostedRenewal,
  purchaseHostedMachine,
  renewHostedMachine,
} from './apiHostedMachines';
import { NotAuthenticatedError } from './authedFetch';

/** The answer was lost, and the server can't be reached to look up the outcome. */
export class OutcomeUnknownError extends Error {
  override name = 'OutcomeUnknownError';

  constructor() {
    super('The outcome is not known');
  }
}

/** The server may still be at work on a request whose connection has ended. */
const LOOK_PAUSES_MS = [0, 1_500, 3_000];

/** `amountYuan` is the price, or undefined where nothing is charged. */
export function rentMachine(
  order: Parameters<typeof purchaseHostedMachine>[0],
  amountYuan: number | undefined,
): Promise<HostedPurchase> {
  return settled(
    () => purchaseHostedMachine(order),
    async (sites) => {
      const site = sites.find(
        ({ sitePrefix, status }) => sitePrefix === order.sitePrefix && status !== 'released',
      );
      return (
        site && { hostedMachineId: site.id, siteUrl: site.siteUrl, amountYuan, balanceAfter: await balance() }
      );
    },
  );
}

export async function extendMachine(id: string, months: number): Promise<HostedRenewal> {
  // The list on screen may miss a renewal from another device, which must not pass for this one.
  const endBefore = endOf(await fetchHostedMachines(), id);
  return settled(
    () => renewHostedMachine(id, months),
    (sites) => {
      const end = endOf(sites, id);
      return time(end) > time(endBefore) ? { periodEnd: end } : undefined;
    },
  );
}

export function growMachineDisk(id: string, targetGiB: number): ReturnType<typeof expandHostedMachineDisk> {
  return settled(
    () => expandHostedMachineDisk(id, targetGiB),
    (sites) => sites.some((site) => site.id === id && site.diskGiB === targetGiB) && { diskGiB: targetGiB },
  );
}

async function settled<Answer>(
  pay: () => Promise<Answer>,
  /** Derives the answer from the list of sites; returns nothing while the list shows no payment. */
  findIn: (sites: HostedMachine[]) => Answer | false | undefined | Promise<Answer | false | undefined>,
): Promise<Answer> {
  const isSameAccount = captureAccount();
  try {
    return await pay();
  } catch (error) {
    if (isRefusal(error)) throw error;
    let isListed = false;
    for (const pauseMs of LOOK_PAUSES_MS) {
      await pause(pauseMs);
      if (!isSameAccount()) throw error;
      const sites = await fetchHostedMachines().catch(() => null);
      isListed = sites !== null;
      const answer = sites && (await findIn(sites));
      if (answer) return answer;
    }
    throw isListed ? error : new OutcomeUnknownError();
  } finally {
    balanceNews.emit();
  }
}

/** Whether nothing can have been paid. A server error may occur after the payment. */
function isRefusal(error: unknown): boolean {
  return (
    error instanceof NotAuthenticatedError ||
    error instanceof AuthExpiredError ||
    (error instanceof HostedMachineApiError && error.status < 500)
  );
}

function balance(): Promise<number | undefined> {
  return fetchBalanceStatus().then(
    ({ balanceYuan }) => balanceYuan,
    () => undefined,
  );
}

function endOf(sites: readonly HostedMachine[], id: string): HostedMachine['currentPeriodEnd'] {
  return sites.find((site) => site.id === id)?.currentPeriodEnd ?? null;
}

const time = (end: string | number | null) => (end === null ? 0 : new Date(end).getTime());
