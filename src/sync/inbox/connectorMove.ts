/** Moves a connector, with its conversation, to another machine. The machines do the work. */
import { z } from 'zod';
import { listOf, optionalText } from '@/utils/lenient';
import { askMachine, foldFailure } from '../ops/envelope';
import { machineInboxMigrateToMachineComplete } from '../ops/inboxConnectors';
import { requireMigrationEnabled } from '../ops/migrationGate';

/**
 * Only `machineId` has to be valid for a target to parse. An unreadable `eligible` becomes false,
 * so a garbled answer can't make a machine eligible.
 */
const TargetSchema = z.object({
  machineId: z.string(),
  label: z.string().catch(''),
  detail: optionalText,
  /** "site" for a hosted machine. */
  kind: z.string().catch(''),
  /** The heading under which it is listed. */
  category: optionalText,
  eligible: z.boolean().catch(false),
  warning: optionalText,
  regionId: optionalText,
});

const TargetsSchema = z.object({ targets: listOf(TargetSchema) });

/**
 * Anything but a clear success is read as a failure, and the transform adds `ok: false` so that
 * callers can branch on `ok`. A reply with just an `error` uses that as its code, an empty object
 * gives "failed", and a reply that isn't an object makes `parse` throw.
 */
const MoveResultSchema = z.object({ ok: z.literal(true) }).or(
  z
    .object({ code: optionalText, error: optionalText, detail: optionalText })
    .transform(({ code, error, detail }) => ({
      ok: false as const,
      code: code || error || 'failed',
      detail,
    })),
);

export type MigrationTarget = z.infer<typeof TargetSchema>;
export type ConnectorMoveResult = z.infer<typeof MoveResultSchema>;

/** Empty when the machine doesn't answer. */
export function fetchMigrationTargets(machineId: string): Promise<MigrationTarget[]> {
  // The parsing sits in the same callback as the request, so a malformed answer is handled like a
  // failed one.
  return foldFailure(
    async () => TargetsSchema.parse((await askMachine(machineId, 'list-migration-targets')).data).targets,
    () => [],
  );
}

export async function migrateConnectorToMachine({
  sourceMachineId,
  ...move
}: {
  sourceMachineId: string;
  targetMachineId: string;
  source: string;
}): Promise<ConnectorMoveResult> {
  // Comes before the request, so that nothing is sent if this throws.
  requireMigrationEnabled();
  return MoveResultSchema.parse(await machineInboxMigrateToMachineComplete(sourceMachineId, move));
}
