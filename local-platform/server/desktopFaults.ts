/** States that a healthy desktop host never has. Each one ends as it would for a user. */
import { z } from 'zod';

const DaemonSchema = z.discriminatedUnion('phase', [
  z.strictObject({ phase: z.literal('starting') }),
  z.strictObject({
    phase: z.literal('failed'),
    kind: z.string().default('spawn-failed'),
    detail: z.string().default(''),
    logPath: z.string().optional(),
    logTail: z.string().optional(),
  }),
]);

const ForeignDaemonSchema = z.strictObject({
  pid: z.number().nullable().default(4242),
  runningExe: z.string().default('/usr/local/bin/norvo-host'),
  runningVersion: z.string().default('0.9.0'),
  runningCommit: z.string().nullable().default('3f9c2a71be04d5e8'),
  expectedExe: z.string().nullable().default('/opt/norvo/bin/norvo-host'),
  reasons: z.array(z.string()).default(['exe', 'commit']),
});

const UpdateSchema = z.strictObject({
  version: z.string().nullable().default('1.1.0'),
  notes: z.string().nullable().default(null),
  installBlocked: z.strictObject({ reason: z.string(), bundlePath: z.string() }).nullable().default(null),
  lastApplyFailure: z
    .strictObject({
      expectedVersion: z.string(),
      actualVersion: z.string(),
      reason: z.string(),
      atMs: z.number(),
    })
    .nullable()
    .default(null),
});

export const DesktopFaultsSchema = z.strictObject({
  /** The daemon has failed to start, until the host gets the command to try again. */
  daemon: DaemonSchema.nullable(),
  /** The windows are connected to another program's daemon, until it is replaced. */
  foreignDaemon: ForeignDaemonSchema.nullable(),
  /** The result of a check for updates, until the host has restarted with the update. */
  update: UpdateSchema.nullable(),
});

export type DesktopFaults = z.infer<typeof DesktopFaultsSchema>;

export const NO_DESKTOP_FAULTS: DesktopFaults = { daemon: null, foreignDaemon: null, update: null };
