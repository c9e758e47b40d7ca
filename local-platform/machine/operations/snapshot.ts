/** How the machine stands. How full its disk is and who drives its desktop is made up. */
import { join } from 'node:path';
import { type MachineCondition, MachineConditionSchema, SIMULATE_CONDITION } from '../../contract';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const LOGS_BYTES = 2e9;
const COOLDOWN_MS = 10_000;

/** With whom the machine's owner has a subscription. */
export const QUOTA_VENDOR = 'meadow';
const DAY_S = 86_400;

export const snapshotOperations = ({ identity, clock, events, disk }: MachineParts): Operations => {
  let desktopClaim: unknown = null;

  const snapshot = () => ({
    machineId: identity.id,
    fetchedAtMs: clock.now(),
    vendorQuota: {
      [QUOTA_VENDOR]: {
        windows: {
          fiveHour: { usedPercent: 20, resetsAt: Math.round(clock.now() / 1000) + DAY_S / 8 },
          weekly: { usedPercent: 74, resetsAt: Math.round(clock.now() / 1000) + 3 * DAY_S },
        },
      },
    },
    diskPressure: disk.pressure(),
    desktopClaim,
  });

  disk.onChange = () => events.snapshotChanged(snapshot());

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
