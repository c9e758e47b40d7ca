/** Moves a source of messages, with the conversation in which it is mounted, to a site of the account. */
import { fetchConnectorSiteTargets } from '@/sync/api/apiConnectorSiteTargets';
import { mountedSourceLabel } from '@/sync/inbox/mountedConversations';
import type { InboxSourceSession } from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { ConnectorMachineMigrationDialog } from './ConnectorMachineMigrationDialog';
import { chooseTarget, moveConnector } from './moveConnector';

/** Resolves with whether it moved. The user sees the result either way. */
export function moveRoomToSite(machineId: string, mount: InboxSourceSession): Promise<boolean> {
  const name = mountedSourceLabel(mount);
  return moveConnector(machineId, mount.source, {
    loadTargets: fetchConnectorSiteTargets,
    choosesFromNone: true,
    choose: (targets, { messageCount = 0, sizeBytes = 0 }) =>
      chooseTarget(ConnectorMachineMigrationDialog, { displayName: name, messageCount, sizeBytes, targets }),
    credentialMissing: (isVaultLocked) =>
      t(isVaultLocked ? 'inbox.migrateVaultStillLocked' : 'inbox.migrateNoCredential'),
    noTarget: { title: t('i18nWobba.noSiteRegion'), message: t('i18nWobba.siteRegionBlocked') },
    done: { title: t('i18nWobba.movedToSite'), message: t('i18nWobba.siteMovedBody', { name }) },
    failureOf: (code, detail) => {
      switch (code) {
        case 'local_cleanup_unconfirmed':
          return t('i18nWobba.cleanupUnconfirmed', { detail });
        case 'workspace_mismatch':
          return t('inbox.migrateWorkspaceMismatch');
        case 'package_decrypt_failed':
          return t('i18nWobba.migrationDecryptFailed');
      }
    },
  });
}
