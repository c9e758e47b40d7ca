/** The machines that accounts rent. Each is a real machine on which the agent works, and it serves a small page. */
import { randomUUID } from 'node:crypto';
import type { RecordStore } from '../contract';
import { type Balance, cents } from './balance';
import { planOf, priceOf, type TERMS, YUAN_PER_GIB } from './hostedCatalog';
import { Refusal } from './http';
import type { Machines } from './machines';

type Months = (typeof TERMS)[number];

type Site = {
  id: string;
  userId: string;
  sitePrefix: string;
  regionId: string;
  planId: string;
  diskGiB: number;
  /**
   * A site goes from provisioning to active, between active and suspended as its period ends and
   * is renewed, and to released on deletion.
   */
  status: 'provisioning' | 'active' | 'suspended' | 'released';
  /**
   * Epoch milliseconds. The first settling pass at or after this time starts the machine.
   */
  readyAt: number;
  /** Null for a machine that costs nothing. */
  periodEnd: number | null;
  autoRenew: boolean;
  /**
   * Null until the first start. Suspending a site leaves the last id here, and the next start
   * overwrites it.
   */
  machineId: string | null;
  appStartCommand: string | null;
};

/**
 * The outcome is fixed when the command is recorded. Only the time since `startedAt` decides
 * whether it still counts as running.
 */
type Invocation = { siteId: string; output: string; exitCode: number; startedAt: number };

const KEY_PREFIX = 'server/hosted/';
const SEEDED_KEY = 'server/seeded/hosted';
const DAY_MS = 86_400_000;
const PROVISION_MS = 5_000;
const COMMAND_MS = 2_500;
/**
 * One character, 1 to 30 more and a last one make 3 to 32. Hyphens can't come first or last.
 */
const PREFIX_SHAPE = /^[a-z0-9](?:[a-z0-9-]{1,30}[a-z0-9])$/;

export type Hosted = Awaited<ReturnType<typeof openHosted>>;

export async function openHosted({
  store,
  machines,
  balance,
  ownerId,
  origin,
  billed,
}: {
  store: RecordStore;
  machines: Machines;
  balance: Balance;
  /** The account to which records without one belong. */
  ownerId: string;
  origin: string;
  /** A private deployment takes no money. Its sites don't expire, and have no address of their own. */
  billed: boolean;
}) {
  // Held in memory only, so command ids are unknown after a restart, whereas sites are kept in the
  // store.
  const invocations = new Map<string, Invocation>();
  const timers = new Set<NodeJS.Timeout>();

  /** Older records have no account, because only the owner could rent machines then. */
  const read = (site: Site): Site => ({ ...site, userId: site.userId ?? ownerId });
  const all = () => store.entries<Site>(KEY_PREFIX).map(([, site]) => read(site));
  // A site of another account gets the same 404 as a missing one, which doesn't reveal that it
  // exists. Without `userId`, ownership isn't checked.
  const find = (id: string, userId?: string): Site => {
    const record = store.get<Site>(KEY_PREFIX + id);
    const site = record && read(record);
    if (!site || (userId !== undefined && site.userId !== userId)) {
      throw new Refusal(404, { error: 'There is no such site.', code: 'NotFound' });
    }
    return site;
  };
  const findActive = (id: string): Site => {
    const site = find(id);
    if (site.status !== 'active')
      throw new Refusal(409, { error: 'The site is not running.', code: 'NotRunning' });
    return site;
  };
  // Reads the record again before merging, so fields that changed while a caller awaited something
  // aren't overwritten from its older copy. Throws if the record is gone.
  const change = (id: string, to: Partial<Site>) => store.set(KEY_PREFIX + id, { ...find(id), ...to });

  // The site becomes active only once the machine has started. If that fails, the record keeps its
  // former status.
  const start = async ({ id, userId, sitePrefix }: Site) => {
    const { id: machineId } = await machines.startHosted(userId, id, sitePrefix);
    change(id, { status: 'active', machineId });
  };
  // Leaves the record alone. Callers that end a site for longer than a restart must store the new
  // status themselves.
  const stop = async ({ machineId }: Site) => {
    if (machineId) await machines.endHosted(machineId);
  };
  const restart = async (site: Site) => {
    await stop(site);
    await start(site);
  };

  // Charges before anything else changes, so a charge that throws neither extends the period nor
  // starts the machine.
  const renew = async (id: string, months: Months) => {
    const site = find(id);
    const amountYuan = priceOf(planOf(site.regionId, site.planId), months);
    const balanceAfter = balance.charge(site.userId, amountYuan);
    // Counts from the later of the old end and now. With ten days left, one month is added after
    // those ten days; a site that expired two days ago gets a full month from today.
    const periodEnd = monthsAfter(Math.max(site.periodEnd ?? 0, Date.now()), months);
    change(id, { periodEnd });
    if (site.status === 'suspended') await start(site);
    return { amountYuan, balanceAfter, periodEnd: new Date(periodEnd).toISOString() };
  };

  /** Applies the changes that are due. Runs one at a time, or a machine could be started twice. */
  const settleNow = async () => {
    // `site` is a copy from before the pass. One that is started here still reads as provisioning
    // below, so its period is first checked in the next pass.
    for (const site of all()) {
      if (site.status === 'provisioning' && site.readyAt <= Date.now()) await start(site);
      if (site.status === 'active' && site.periodEnd !== null && site.periodEnd < Date.now()) {
        // Automatic renewal buys one month at a time, whatever term was ordered. A seed machine at
        // 9 yuan a month renews with a balance of 9 and is suspended with 8.99.
        if (
          site.autoRenew &&
          balance.of(site.userId).balanceYuan >= priceOf(planOf(site.regionId, site.planId), 1)
        ) {
          await renew(site.id, 1);
          continue;
        }
        await stop(site);
        change(site.id, { status: 'suspended' });
      }
    }
  };
  let settling = Promise.resolve();
  // Queues a pass behind those already waiting. The returned promise resolves after the caller's
  // own pass, so the caller then sees everything that was due when it asked.
  const settle = () => {
    settling = settling.then(settleNow);
    return settling;
  };
  const settleIn = (ms: number) => {
    const timer = setTimeout(() => {
      timers.delete(timer);
      void settle();
    }, ms);
    timers.add(timer);
  };

  // The marker has its own key, so the sample site doesn't come back after a user deletes it. It
  // starts out expired and suspended, and a renewal brings it to life.
  if (billed && !store.get(SEEDED_KEY)) {
    store.set(SEEDED_KEY, true);
    const id = 'old-orchard';
    const seeded: Site = {
      id,
      userId: ownerId,
      sitePrefix: id,
      regionId: 'ap-guangzhou',
      planId: 'seed',
      diskGiB: 20,
      status: 'suspended',
      readyAt: 0,
      periodEnd: Date.now() - 2 * DAY_MS,
      autoRenew: false,
      machineId: null,
      appStartCommand: null,
    };
    store.set(KEY_PREFIX + id, seeded);
  }
  // Settling comes before the loop so that a site whose period ended while the server was down is
  // renewed or suspended first, not simply started as active.
  await settle();
  for (const site of all()) {
    if (site.status === 'active') await start(site);
    if (site.status === 'provisioning') settleIn(site.readyAt - Date.now());
  }

  // Agent and update fields come from the running machine, not the record. Without a machine they
  // fall back to null or false.
  const view = (site: Site) => {
    const machine = site.machineId ? machines.find(site.userId, site.machineId) : undefined;
    const update = machine?.hostUpdate();
    const { status, periodEnd, sitePrefix } = site;
    return {
      id: site.id,
      status,
      sitePrefix,
      siteUrl: billed ? `${origin}/sites/${sitePrefix}/` : null,
      publicIp: billed ? '203.0.113.24' : null,
      diskGiB: site.diskGiB,
      diskYuanPerGiB: billed ? YUAN_PER_GIB : undefined,
      regionId: site.regionId,
      planId: site.planId,
      machineId: machine?.id ?? null,
      agentBound: machine !== undefined,
      installedAgentVersion: update?.installedVersion ?? null,
      latestAgentVersion: update?.availableVersion ?? null,
      updateAvailable: update?.updateAvailable ?? false,
      latestUpdate: update?.operation ?? null,
      autoRenew: site.autoRenew,
      currentPeriodEnd: periodEnd === null ? null : new Date(periodEnd).toISOString(),
      appStartCommand: site.appStartCommand,
    };
  };

  // Returns the text to show, or null if the name can be used. A released site keeps its name
  // taken until its record is removed too.
  const prefixProblem = (prefix: string): string | null => {
    if (!PREFIX_SHAPE.test(prefix)) return 'Use 3 to 32 letters, digits and hyphens.';
    return all().some(({ sitePrefix }) => sitePrefix === prefix) ? 'This name is taken.' : null;
  };

  // Executes nothing. It stores the prepared output under a new id, with which `invocation` later
  // fetches it.
  const run = (siteId: string, output: string, exitCode = 0): { invocationId: string } => {
    const invocationId = randomUUID();
    invocations.set(invocationId, { siteId, output, exitCode, startedAt: Date.now() });
    return { invocationId };
  };

  return {
    async list(userId: string) {
      await settle();
      return all()
        .filter((site) => site.userId === userId)
        .map(view);
    },
    /** Throws unless the account has this site. */
    checkOwner: (id: string, userId: string) => void find(id, userId),
    page: (prefix: string) => all().find(({ sitePrefix }) => sitePrefix === prefix),
    prefixProblem,

    // For "my.shop" before the @, it tries my-shop-garden, then my-shop-garden-2 up to
    // my-shop-garden-100. The result is empty if none of them can be used, as with a name of more
    // than 25 characters.
    suggestPrefix(email: string): string {
      const name = email.replace(/@.*/, '').replace(/[^a-z0-9]+/g, '-');
      const options = [
        `${name}-garden`,
        ...Array.from({ length: 99 }, (_, index) => `${name}-garden-${index + 2}`),
      ];
      return options.find((prefix) => !prefixProblem(prefix)) ?? '';
    },

    // Plan and name are checked before the charge, so a refused order costs nothing. Nothing is
    // awaited between the name check and storing the site, so no other order can take the name
    // meanwhile.
    create(userId: string, order: { regionId: string; planId: string; months: Months; sitePrefix: string }) {
      const { regionId, planId, months, sitePrefix } = order;
      const plan = planOf(regionId, planId);
      const problem = prefixProblem(sitePrefix);
      if (problem) throw new Refusal(409, { error: problem, code: 'PrefixUnavailable' });
      const amountYuan = billed ? priceOf(plan, months) : 0;
      const balanceAfter = balance.charge(userId, amountYuan);
      const site: Site = {
        id: randomUUID(),
        userId,
        sitePrefix,
        regionId,
        planId,
        diskGiB: plan.diskGiB,
        status: 'provisioning',
        readyAt: Date.now() + PROVISION_MS,
        periodEnd: billed ? monthsAfter(Date.now(), months) : null,
        autoRenew: false,
        machineId: null,
        appStartCommand: 'node server.js',
      };
      store.set(KEY_PREFIX + site.id, site);
      settleIn(PROVISION_MS);
      return { hostedMachineId: site.id, amountYuan, balanceAfter, siteUrl: view(site).siteUrl };
    },

    // Settles first, so a machine that has just become due doesn't count as unfinished. The wait
    // is rounded up: 3.2 seconds are reported as 4.
    async finalize(id: string) {
      await settle();
      const site = find(id);
      if (site.status === 'provisioning') {
        const seconds = Math.ceil((site.readyAt - Date.now()) / 1000);
        throw new Refusal(409, {
          error: `The machine needs about ${seconds} more seconds.`,
          code: 'NotReady',
        });
      }
      const { siteUrl, publicIp } = view(site);
      return { siteUrl, publicIp };
    },

    renew,

    setAutoRenew: (id: string, autoRenew: boolean) => change(id, { autoRenew }),

    // Growing from 20 to 30 GiB costs 10 × 0.5 = 5 yuan, charged once. Renewals go by the plan's
    // price, not the disk's size.
    expandDisk(id: string, targetGiB: number) {
      const { diskGiB, userId } = findActive(id);
      if (targetGiB <= diskGiB)
        throw new Refusal(400, { error: 'Disks can only grow.', code: 'DiskTooSmall' });
      const amountYuan = billed ? cents((targetGiB - diskGiB) * YUAN_PER_GIB) : 0;
      balance.charge(userId, amountYuan);
      change(id, { diskGiB: targetGiB });
      return { amountYuan, diskGiB: targetGiB };
    },

    rebindAgent: (id: string) => restart(findActive(id)),
    reboot: (id: string) => restart(findActive(id)),

    startUpdate(id: string) {
      const { machineId, userId } = findActive(id);
      if (!machineId || !machines.find(userId, machineId)?.startHostUpdate()) {
        throw new Refusal(409, { error: 'There is no update to start.', code: 'NothingToUpdate' });
      }
    },

    removeApp: (id: string) => change(findActive(id).id, { appStartCommand: null }),

    // Only "agent" and "all" restart the machine. Other targets just record a result, and "app"
    // fails with exit code 5 once `removeApp` has cleared the command.
    async restartServices(id: string, target: string) {
      const site = findActive(id);
      if (target === 'app' && !site.appStartCommand) return run(id, 'Unit site-app.service not found.', 5);
      if (target === 'agent' || target === 'all') await restart(site);
      return run(id, `Restarted: ${target}`);
    },

    probe(id: string) {
      const { appStartCommand, diskGiB } = findActive(id);
      const { installedAgentVersion } = view(find(id));
      const lines = [
        `agent    ${installedAgentVersion ? `running, version ${installedAgentVersion}` : 'not linked'}`,
        'caddy    running',
        `app      ${appStartCommand ? `running: ${appStartCommand}` : 'none'}`,
        `disk     2 of ${diskGiB} GiB used`,
      ];
      return run(id, lines.join('\n'));
    },

    invocation(siteId: string, invocationId: string) {
      const found = invocations.get(invocationId);
      // Covers both an unknown id and a command of another site, because a missing entry has no
      // `siteId` to match.
      if (found?.siteId !== siteId)
        throw new Refusal(404, { error: 'There is no such command.', code: 'NotFound' });
      const { output, exitCode, startedAt } = found;
      const finishedAt = startedAt + COMMAND_MS;
      // Output and exit code are held back until 2.5 seconds after the start, so clients have to
      // poll as they would for a real command.
      if (finishedAt > Date.now()) {
        return {
          state: 'running',
          exitCode: null,
          output: '',
          errorMessage: null,
          startedAt,
          finishedAt: null,
        };
      }
      const state = exitCode === 0 ? 'succeeded' : 'failed';
      return { state, exitCode, output, errorMessage: null, startedAt, finishedAt };
    },

    /** Releases the machine. On a released one, it removes the record. */
    async delete(id: string) {
      // The first call ends the machine but keeps the record, which settling then ignores. The
      // second call deletes the record.
      const site = find(id);
      if (site.status === 'released') return store.delete(KEY_PREFIX + id);
      await stop(site);
      change(id, { status: 'released', machineId: null });
    },

    // Clearing the timers first keeps them from queuing another pass while the last one finishes.
    // Machines keep their active records, so the next opening starts them again.
    async close(): Promise<void> {
      for (const timer of timers) clearTimeout(timer);
      await settling;
    },
  };
}

/**
 * Adds calendar months in local time. A day that the target month lacks runs over: 31 January plus
 * one month is 2 or 3 March.
 */
function monthsAfter(time: number, months: number): number {
  const date = new Date(time);
  return date.setMonth(date.getMonth() + months);
}
