import { useAction } from '@/hooks/useAction';
import { MIGRATION_ENABLED, SESSION_MIGRATION_CAPABILITY } from '@/sync/ops/migrationGate';
import { useDaemonSupports } from '@/sync/store/machineHooks';

/** Moves the conversation with its connector, one move at a time. Undefined where that isn't offered. */
export function useConnectorMigration(machineId: string | undefined, source: string | undefined) {
  const isSupported = useDaemonSupports(machineId, SESSION_MIGRATION_CAPABILITY);
  const { run } = useAction();
  if (!MIGRATION_ENABLED || !isSupported || !machineId || !source) return undefined;
  return () => void run(() => migrate(machineId, source));
}

async function migrate(machineId: string, source: string): Promise<void> {
  const { runConnectorMigration } = await import('./connectorMigration');
  await runConnectorMigration(machineId, source);
}
