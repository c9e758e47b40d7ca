/** Moves a conversation to another machine, together with the connector whose messages it gets. */
import { MigrationTargetModal } from '@/components/inbox/migration/MigrationTargetModal';
import { chooseTarget, moveConnector } from '@/components/inbox/migration/moveConnector';
import { fetchMigrationTargets } from '@/sync/inbox/connectorMove';
import { t } from '@/text';

/** Shows the user how the move ended, unless they chose no target. Never rejects. */
export async function runConnectorMigration(machineId: string, source: string): Promise<void> {
  await moveConnector(machineId, source, {
    loadTargets: () => fetchMigrationTargets(machineId),
    choosesFromNone: false,
    choose: (targets, { messageCount = 0 }) =>
      chooseTarget(MigrationTargetModal, {
        title: t('i18nWobba.migrateConversation'),
        description: t('i18nWobba.migrationMessageCount', { count: messageCount }),
        targets,
      }),
    credentialMissing: (isVaultLocked) =>
      t(isVaultLocked ? 'i18nWobba.vaultLocked' : 'i18nWobba.missingCredential'),
    noTarget: { title: t('i18nWobba.cannotMigrate'), message: t('i18nWobba.noMigrationTarget') },
    done: { title: t('i18nWobba.migrationComplete'), message: t('i18nWobba.migrationCompleteBody') },
    failureOf: (code, detail) =>
      code === 'local_cleanup_unconfirmed' ? t('i18nWobba.machineCleanupUnconfirmed', { detail }) : undefined,
  });
}
