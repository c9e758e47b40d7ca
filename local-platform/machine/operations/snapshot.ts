/**
 * How the machine stands. How full its disk is and who drives its desktop is made up; so is what its subscription allows,
 * but each call of the agent uses some of it.
 */
import { join } from 'node:path';
import { type MachineCondition, MachineConditionSchema, SIMULATE_CONDITION } from '../../contract';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const LOGS_BYTES = 2e9;
const COOLDOWN_MS = 10_000;

/** With whom the machine's owner has a subscription. */
export const QUOTA_VENDOR = 'claude';
const HOUR_S = 3_600;
const DAY_S = 24 * HOUR_S;

export const snapshotOperations = ({ identity, clock, events, disk, usage }: MachineParts): Operations => {
  let desktopClaim: unknown = null;

  const isSubscribed = (modelId: string) => modelId.startsWith(`sub-${QUOTA_VENDOR}:`);
  const subscription = () => {
    const today = usage.entries().filter((entry) => usage.isWithin('today', entry));
    const calls = today
      .filter(({ modelId }) => isSubscribed(modelId))
      .reduce((sum, entry) => sum + entry.calls, 0);
    const limit = (beforeToday: number, perCall: number, resetsInS: number) => ({
      usedPercent: Math.min(100, beforeToday + perCall * calls),
      resetsAt: Math.round(clock.now() / 1000) + resetsInS,
    });
    return {
      windows: {
        fiveHour: limit(20, 6, 3 * HOUR_S),
        weekly: limit(74, 1, 3 * DAY_S),
        weeklyOpus: limit(91, 0, 3 * DAY_S),
      },
      updatedAt: Math.round(clock.now() / 1000),
      planType: 'max',
    };
  };

  const snapshot = () => ({
    machineId: identity.id,
    fetchedAtMs: clock.now(),
    vendorQuota: { [QUOTA_VENDOR]: subscription() },
    diskPressure: disk.pressure(),
    desktopClaim,
  });

  disk.onChange = () => events.snapshotChanged(snapshot());
  usage.onAdd = (modelId) => {
    if (isSubscribed(modelId)) events.snapshotChanged(snapshot());
  };

  return {
    'get-machine-snapshot': operation(NO_PARAMS, snapshot),

    [SIMULATE_CONDITION]: operation(MachineConditionSchema, ({ disk: level, drivers }) => {
      desktopClaim = drivers ? { holders: holdersOf(drivers, clock.now()) } : null;
      disk.pretend(level);
    }),

    'desktop-claim-estop': operation(NO_PARAMS, () => {
      desktopClaim = { holders: [], cooldownUntilMs: clock.now() + COOLDOWN_MS };
      events.snapshotChanged(snapshot());
    }),

    'disk-cleanup-candidates': operation(NO_PARAMS, () => {
      const logs = { id: 'logs', owner: 'norvo', path: join(identity.toolHomeDir, 'logs') };
      return { candidates: disk.pressure() ? [{ ...logs, bytes: LOGS_BYTES, approximate: true }] : [] };
    }),
  };
};

function holdersOf(drivers: NonNullable<MachineCondition['drivers']>, sinceMs: number) {
  return drivers.map(({ label, app }, index) => ({
    sessionId: `simulated-${index}`,
    label,
    kind: app ? 'app' : 'desktop',
    app,
    sinceMs,
  }));
}
