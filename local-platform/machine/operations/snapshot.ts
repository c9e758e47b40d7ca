/**
 * The state of the machine. How full its disk is and who controls its desktop is made up. So are the limits of its
 * subscriptions, but each call of the agent uses some of them.
 */
import { join } from 'node:path';
import { type MachineCondition, MachineConditionSchema, SIMULATE_CONDITION } from '../../contract';
import { READY_VENDOR, SIGN_IN_VENDOR } from '../subscriptions';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * A fixed figure of 2 GB for the logs, which is why the candidate below is marked as approximate.
 */
const LOGS_BYTES = 2e9;
const COOLDOWN_MS = 10_000;

const HOUR_S = 3_600;
const DAY_S = 24 * HOUR_S;

/** The percentage of each subscription that was used before today. */
const SUBSCRIPTIONS: Record<
  string,
  { planType: string; fiveHour: number; weekly: number; weeklyOpus?: number }
> = {
  [READY_VENDOR]: { planType: 'max', fiveHour: 20, weekly: 74, weeklyOpus: 91 },
  [SIGN_IN_VENDOR]: { planType: 'plus', fiveHour: 4, weekly: 12 },
};

/**
 * Sets the change handlers of disk, usage and subscriptions as a side effect. Each is a single
 * property, so a second call would replace the handlers of the first.
 */
export const snapshotOperations = (parts: MachineParts): Operations => {
  const { identity, clock, events, disk, usage, subscriptions } = parts;
  // Shared by the operations and the snapshot: null until a condition names drivers or the
  // emergency stop sets a cooldown.
  let desktopClaim: unknown = null;

  const quotaOf = (vendor: string) => {
    // A vendor without an entry counts from 0 percent, with no plan type and no weeklyOpus window.
    const { planType, fiveHour = 0, weekly = 0, weeklyOpus } = SUBSCRIPTIONS[vendor] ?? {};
    const calls = usage
      .entries()
      .filter((entry) => usage.isWithin('today', entry) && entry.modelId.startsWith(`sub-${vendor}:`))
      .reduce((sum, entry) => sum + entry.calls, 0);
    // The calls of today are added to the fixed start and capped at 100. From 20 percent at 6 per
    // call, three calls give 38, and fourteen give 104, shown as 100. The reset time is counted
    // from now, so it moves along with the clock.
    const limit = (beforeToday: number, perCall: number, resetsInS: number) => ({
      usedPercent: Math.min(100, beforeToday + perCall * calls),
      resetsAt: Math.round(clock.now() / 1000) + resetsInS,
    });
    return {
      windows: {
        fiveHour: limit(fiveHour, 6, 3 * HOUR_S),
        weekly: limit(weekly, 1, 3 * DAY_S),
        ...(weeklyOpus && { weeklyOpus: limit(weeklyOpus, 0, 3 * DAY_S) }),
      },
      updatedAt: Math.round(clock.now() / 1000),
      planType,
    };
  };

  const snapshot = () => ({
    machineId: identity.id,
    fetchedAtMs: clock.now(),
    vendorQuota: Object.fromEntries(subscriptions.connected().map((vendor) => [vendor, quotaOf(vendor)])),
    diskPressure: disk.pressure(),
    desktopClaim,
  });

  disk.onChange = () => events.snapshotChanged(snapshot());
  usage.onAdd = (modelId) => {
    // Calls of other models don't count towards a quota, so they need no new snapshot.
    if (modelId.startsWith('sub-')) events.snapshotChanged(snapshot());
  };
  subscriptions.onChange = () => {
    events.snapshotChanged(snapshot());
    // Sent as well because the connected subscriptions also bear on which models there are.
    events.modelsChanged();
  };

  return {
    'get-machine-snapshot': operation(NO_PARAMS, snapshot),

    [SIMULATE_CONDITION]: operation(MachineConditionSchema, ({ disk: level, drivers, clockOffsetMs = 0 }) => {
      // The order matters: the holders take their start time from the shifted clock, and the claim
      // is set before disk.pretend, so a snapshot sent from the disk's handler would already show
      // both. Leaving out the offset sets the clock back to 0 offset.
      clock.offsetMs = clockOffsetMs;
      desktopClaim = drivers ? { holders: holdersOf(drivers, clock.now()) } : null;
      disk.pretend(level);
    }),

    'desktop-claim-estop': operation(NO_PARAMS, () => {
      // Drops all holders and starts a cooldown of ten seconds. The time is stored as an end
      // point, and nothing here clears the claim once it has passed.
      desktopClaim = { holders: [], cooldownUntilMs: clock.now() + COOLDOWN_MS };
      events.snapshotChanged(snapshot());
    }),

    'disk-cleanup-candidates': operation(NO_PARAMS, () => {
      const logs = { id: 'logs', owner: 'norvo', path: join(identity.toolHomeDir, 'logs') };
      // Without disk pressure there is nothing to offer, and the list is empty.
      return { candidates: disk.pressure() ? [{ ...logs, bytes: LOGS_BYTES, approximate: true }] : [] };
    }),
  };
};

/**
 * Numbers the made-up sessions by position, simulated-0 first, and gives them all the same start
 * time. A driver that names an app counts as holding that app, any other as holding the desktop.
 */
function holdersOf(drivers: NonNullable<MachineCondition['drivers']>, sinceMs: number) {
  return drivers.map(({ label, app }, index) => ({
    sessionId: `simulated-${index}`,
    label,
    kind: app ? 'app' : 'desktop',
    app,
    sinceMs,
  }));
}
