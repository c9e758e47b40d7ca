/**
 * Pays for hosted machines, and deletes them. Done twice, this would cost money or data. So a change whose answer was lost
 * is kept on the device, also for other tabs and after a reload: the next try first looks for its outcome.
 */
import { t } from '@/text';
import { elapsedSince } from '@/utils/clock';
import { clockTime } from '@/utils/clockTime';
import { isUnansweredChange } from '@/utils/rpcError';
import { balanceNews } from '../account/balanceNews';
import type { HostedMachine } from '../machines/hostedMachines';
import { totalPriceYuan } from '../machines/hostedPlans';
import { withLookUp } from '../ops/withLookUp';
import { captureAccount } from '../server/captureAccount';
import {
  deleteOpenHostedChange,
  loadOpenHostedChange,
  type OpenHostedChange,
  saveOpenHostedChange,
} from '../settings/persistence';
import { fetchBalanceStatus } from './apiBalance';
import {
  deleteHostedMachine,
  expandHostedMachineDisk,
  fetchHostedMachines,
  fetchHostPlans,
  type HostedPurchase,
  type HostedRenewal,
  purchaseHostedMachine,
  renewHostedMachine,
} from './apiHostedMachines';
import { NotAuthenticatedError } from './authedFetch';

/** How long the server may still be at work on a change that it hasn't answered. */
const OPEN_MS = 600_000;

type Sites = readonly HostedMachine[];

/** `amountYuan` is the price, or undefined where nothing is charged. */
export async function rentMachine(
  order: Parameters<typeof purchaseHostedMachine>[0],
  amountYuan: number | undefined,
): Promise<HostedPurchase> {
  const { sitePrefix } = order;
  const sites = await readSites();
  // Whoever got no answer may order again under another name, so any order counts as the same.
  const subject = 'order';
  const earlier = loadOpenHostedChange(subject)?.sitePrefix;
  if (earlier !== sitePrefix) {
    if (earlier && siteNamed(sites, earlier)) {
      deleteOpenHostedChange(subject);
      throw new Error(t('i18nSettings.earlierOrderDone', { name: earlier }));
    }
    if (siteNamed(sites, sitePrefix)) throw new Error(t('i18nSettings.hostedNameIsYours'));
  }
  return changeOnce(subject, { sitePrefix, amountYuan }, sites, {
    change: () => purchaseHostedMachine(order),
    find: async (now, ordered) => {
      const site = siteNamed(now, ordered.sitePrefix);
      if (!site) return null;
      const { id, siteUrl } = site;
      return {
        hostedMachineId: id,
        siteUrl,
        amountYuan: ordered.amountYuan,
        balanceAfter: await balance(),
      };
    },
  });
}

/** What `extendMachine` will charge. Undefined where the server doesn't tell. */
export async function renewalYuan(
  { planId, regionId }: HostedMachine,
  months: number,
): Promise<number | undefined> {
  if (!planId) return undefined;
  const plans = await fetchHostPlans(regionId || undefined);
  const plan = plans.find((other) => other.planId === planId);
  return plan && totalPriceYuan(plan, months);
}

/** `seen` is the machine as the user saw it. */
export function extendMachine(seen: HostedMachine, months: number): Promise<HostedRenewal> {
  return payForMore(`renewal/${seen.id}`, seen, {
    sizeOf: ({ currentPeriodEnd }) => (currentPeriodEnd === null ? 0 : new Date(currentPeriodEnd).getTime()),
    pay: () => renewHostedMachine(seen.id, months),
    answerOf: ({ currentPeriodEnd }) => ({ periodEnd: currentPeriodEnd }),
  });
}

/** `seen` is the machine as the user saw it. */
export function growMachineDisk(
  seen: HostedMachine,
  targetGiB: number,
): ReturnType<typeof expandHostedMachineDisk> {
  return payForMore(`disk/${seen.id}`, seen, {
    sizeOf: ({ diskGiB }) => diskGiB,
    pay: () => expandHostedMachineDisk(seen.id, targetGiB),
    answerOf: ({ diskGiB }) => ({ diskGiB }),
  });
}

/** Releases a machine that the user saw running, and forgets one that they saw released. */
export async function deleteMachine(seen: HostedMachine): Promise<void> {
  const sites = await readSites();
  // The server tells the two apart by the status alone. It may have changed since, as in another window.
  const isDone = (now: Sites) => {
    const site = siteOf(now, seen);
    return !site || isReleased(site) !== isReleased(seen);
  };
  if (isDone(sites)) return;
  const change = () => deleteHostedMachine(seen.id);
  // A record can't be forgotten twice, so that another try needn't wait.
  if (isReleased(seen)) await change();
  else await changeOnce(`machine/${seen.id}`, {}, sites, { change, find: isDone });
}

async function payForMore<Answer>(
  subject: string,
  seen: HostedMachine,
  {
    sizeOf,
    pay,
    answerOf,
  }: {
    /** What is paid for: it grows by the payment. */
    sizeOf: (site: HostedMachine) => number;
    pay: () => Promise<Answer>;
    answerOf: (site: HostedMachine) => Answer;
  },
): Promise<Answer> {
  const sites = await readSites();
  const site = siteOf(sites, seen);
  if (!site || isReleased(site)) throw new Error(t('i18nSettings.hostedMachineGone'));
  const { before } = loadOpenHostedChange(subject) ?? {};
  // A payment whose outcome the user has seen is done, and this is a further one.
  const isFurther = before === undefined || sizeOf(seen) > before;
  // Another window or the server itself may have paid for what the user still misses on this list.
  if (isFurther && sizeOf(site) > sizeOf(seen)) throw new Error(t('i18nSettings.hostedMachineChanged'));
  if (isFurther) deleteOpenHostedChange(subject);
  return changeOnce(subject, { before: sizeOf(site) }, sites, {
    change: pay,
    find: (now, earlier) => {
      const paid = siteOf(now, seen);
      return paid && sizeOf(paid) > (earlier.before ?? Number.POSITIVE_INFINITY) && answerOf(paid);
    },
  });
}

type Attempt = Omit<OpenHostedChange, 'startedAt'>;
type Outcome<Answer> = Answer | null | undefined | false;

async function changeOnce<Answer>(
  /** Names what is changed. One change to it may be open. */
  subject: string,
  attempt: Attempt,
  sites: Sites,
  {
    change,
    find,
  }: {
    change: () => Promise<Answer>;
    /** Gives the attempt's answer, once the list shows its outcome. */
    find: (now: Sites, attempt: Attempt) => Outcome<Answer> | Promise<Outcome<Answer>>;
  },
): Promise<Answer> {
  const open = loadOpenHostedChange(subject);
  const late = open && (await find(sites, open));
  if (late) {
    deleteOpenHostedChange(subject);
    return late;
  }
  if (open) assertLongAgo(open.startedAt);

  saveOpenHostedChange(subject, { ...attempt, startedAt: Date.now() });
  try {
    const answer = await withLookUp(change, async () => find(await fetchHostedMachines(), attempt));
    deleteOpenHostedChange(subject);
    return answer;
  } catch (error) {
    if (!isUnansweredChange(error)) deleteOpenHostedChange(subject);
    throw error;
  } finally {
    balanceNews.emit();
  }
}

function assertLongAgo(startedAt: number): void {
  if (elapsedSince(startedAt) >= OPEN_MS) return;
  throw new Error(t('i18nSettings.hostedChangeOpen', { time: clockTime(new Date(startedAt + OPEN_MS)) }));
}

/** For a change that follows: it must not reach an account that has signed in meanwhile. */
async function readSites(): Promise<Sites> {
  const isSameAccount = captureAccount();
  const sites = await fetchHostedMachines();
  if (!isSameAccount()) throw new NotAuthenticatedError();
  return sites;
}

function balance(): Promise<number | undefined> {
  return fetchBalanceStatus().then(
    ({ balanceYuan }) => balanceYuan,
    () => undefined,
  );
}

function siteOf(sites: Sites, { id }: HostedMachine): HostedMachine | undefined {
  return sites.find((site) => site.id === id);
}

function siteNamed(sites: Sites, name: string | undefined): HostedMachine | undefined {
  return sites.find((site) => site.sitePrefix === name && !isReleased(site));
}

function isReleased({ status }: HostedMachine): boolean {
  return status === 'released';
}
