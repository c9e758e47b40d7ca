/** Moving sessions and connectors between machines is switched off: every operation of it fails before it is sent. */
import type { DaemonInfo } from '../store/types';

const migration: { enabled: boolean; error: string } = { enabled: false, error: '迁移功能暂时停用' };

export const MIGRATION_ENABLED = migration.enabled;

export const SESSION_MIGRATION_CAPABILITY = 'session-migration';

export const MIGRATION_METHODS: ReadonlySet<string> = new Set([
  'export-duty-source',
  'import-duty-source',
  'export-session',
  'import-session',
  'fetch-duty-package',
  'delete-duty-source',
  'scan-session-migration',
  'list-migration-targets',
  'inbox-migrate-to-machine',
  'inbox-migrate-to-machine-complete',
  'inbox-cloud-ownership-set',
  'inbox-cloud-ownership-clear',
]);

export function daemonSupportsSessionMigration(info: DaemonInfo | null | undefined): boolean {
  return MIGRATION_ENABLED && info?.capabilities.includes(SESSION_MIGRATION_CAPABILITY) === true;
}

export function requireMigrationEnabled(): void {
  if (!MIGRATION_ENABLED) throw new Error(migration.error);
}
