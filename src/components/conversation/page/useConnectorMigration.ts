import { useAction } from '@/hooks/useAction';
import { daemonSupportsSessionMigration } from '@/sync/ops/migrationGate';
import { useStorage } from '@/sync/store/storage';

/** Returns the function that moves the conversation with its connector, or undefined if that isn't supported. */
export function useConnectorMigration(machineId: string | undefined, source: string | undefined) {
  const isSupported = useStorage(({ daemonInfoByMachine }) =>
    daemonSupportsSessionMigration(daemonInfoByMachine.get(machineId ?? '')),
  );
  const { run } = useAction();
  if (!isSupported || !machineId || !source) return undefined;
  return () => void run(() => migrate(machineId, source));
}

async function migrate(machineId: string, source: string): Promise<void> {
  const { runConnectorMigration } = await import('./connectorMigration');
  await runConnectorMigration(machineId, source);
}
