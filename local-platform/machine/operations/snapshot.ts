/** How the machine stands. How full its disk is and who drives its desktop is made up. */
import { join } from 'node:path';
import { type MachineCondition, MachineConditionSchema, SIMULATE_CONDITION } from '../../contract';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const GB = 1e9;
const FREE_BYTES = { ok: 200 * GB, notice: 18 * GB, urgent: 7.5 * GB, critical: 1.2 * GB };
const COOLDOWN_MS = 10_000;

/** With whom the machine's owner has a subscription. */
export const QUOTA_VENDOR = 'meadow';
const DAY_S = 86_400;

export const snapshotOperations = ({ identity, clock, events, disk: ownLevel }: MachineParts): Operations => {
  const pressure = (level = ownLevel) => (level ? pressureOf(level, identity.homeDir) : null);
  let diskPressure = pressure();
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
    diskPressure,
    desktopClaim,
  });

  return {
    'get-machine-snapshot': operation(NO_PARAMS, snapshot),

    [SIMULATE_CONDITION]: operation(MachineConditionSchema, ({ disk, drivers }) => {
      diskPressure = pressure(disk);
      desktopClaim = drivers ? { holders: holdersOf(drivers, clock.now()) } : null;
      events.snapshotChanged(snapshot());
    }),

    'desktop-claim-estop': operation(NO_PARAMS, () => {
      desktopClaim = { holders: [], cooldownUntilMs: clock.now() + COOLDOWN_MS };
      events.snapshotChanged(snapshot());
    }),

    'disk-cleanup-candidates': operation(NO_PARAMS, () => {
      const logs = { id: 'logs', owner: 'norvo', path: join(identity.toolHomeDir, 'logs') };
      return { candidates: diskPressure ? [{ ...logs, bytes: 2 * GB, approximate: true }] : [] };
    }),
  };
};

function pressureOf(level: keyof typeof FREE_BYTES, path: string) {
  const worst = { label: 'Home', path, freeBytes: FREE_BYTES[level], totalBytes: 500 * GB };
  return { level, worst, volumes: [{ ...worst, role: 'home', level }], simulated: true };
}

function holdersOf(drivers: NonNullable<MachineCondition['drivers']>, sinceMs: number) {
  return drivers.map(({ label, app }, index) => ({
    sessionId: `simulated-${index}`,
    label,
    kind: app ? 'app' : 'desktop',
    app,
    sinceMs,
  }));
}
