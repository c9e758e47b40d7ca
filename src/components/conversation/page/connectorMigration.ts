/** Moves a conversation to another machine, with the connector whose messages it receives. */
import {
  type MigrationChoice,
  MigrationTargetModal,
} from '@/components/inbox/migration/MigrationTargetModal';
import { Modal } from '@/modal';
import {
  type ConnectorMoveResult,
  fetchMigrationTargets,
  type MigrationTarget,
  migrateConnectorToMachine,
} from '@/sync/inbox/connectorMove';
import { applyRegionConstraints, regionConstraintsForDrivers } from '@/sync/inbox/connectorRegion';
import { exportConnectorSource } from '@/sync/ops/connectorExport';
import { machineInboxConnectorTemplates } from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';

/** Tells the user how it ended, unless they chose no target. Never rejects. */
export async function runConnectorMigration(machineId: string, source: string): Promise<void> {
  try {
    const end = await migrate(machineId, source);
    if (end) Modal.alert(end.title, end.message);
  } catch (error) {
    Modal.alert(t('i18nWobba.migrationFailed'), errorText(error));
  }
}

type End = { title: string; message: string };

async function migrate(machineId: string, source: string): Promise<End | null> {
  const failed = (message: string): End => ({ title: t('i18nWobba.migrationFailed'), message });
  const exported = await exportConnectorSource(machineId, source);
  if (!exported.success) return failed(exported.message);
  const { connectors, platform, vaultLocked, messageCount = 0 } = exported;
  const incomplete = connectors.find(({ connectorCredential }) => !connectorCredential);
  if (incomplete) {
    const isLocked = incomplete.vaultLocked || vaultLocked;
    return failed(t(isLocked ? 'i18nWobba.vaultLocked' : 'i18nWobba.missingCredential'));
  }

  const [targets, templates] = await Promise.all([
    fetchMigrationTargets(machineId),
    machineInboxConnectorTemplates(machineId),
  ]);
  const drivers = [platform, ...connectors.map((connector) => connector.platform)];
  const constraints = regionConstraintsForDrivers(
    templates,
    drivers.filter((driver) => driver !== undefined),
  );
  const { eligible, blocking } = applyRegionConstraints(targets, constraints);
  if (eligible.length === 0) {
    return {
      title: blocking?.unavailableTitle || t('i18nWobba.cannotMigrate'),
      message: blocking?.unavailableMessage || t('i18nWobba.noMigrationTarget'),
    };
  }

  const choice = await chooseTarget(eligible, messageCount);
  if (!choice) return null;
  const { targetMachineId } = choice;
  const result = await migrateConnectorToMachine({ sourceMachineId: machineId, targetMachineId, source });
  if (!result.ok) return failed(migrationFailureMessage(result));
  return { title: t('i18nWobba.migrationComplete'), message: t('i18nWobba.migrationCompleteBody') };
}

function chooseTarget(
  targets: readonly MigrationTarget[],
  messageCount: number,
): Promise<MigrationChoice | null> {
  return new Promise((resolve) => {
    const dialog = Modal.show({
      component: MigrationTargetModal,
      props: {
        title: t('i18nWobba.migrateConversation'),
        description: t('i18nWobba.migrationMessageCount', { count: messageCount }),
        targets,
        onResolve: resolve,
      },
    });
    if (!dialog) resolve(null);
  });
}

export function migrationFailureMessage({
  code,
  detail,
}: Exclude<ConnectorMoveResult, { ok: true }>): string {
  switch (code) {
    case 'commit_unconfirmed':
      return t('i18nWobba.migrationUnconfirmed');
    case 'local_cleanup_unconfirmed':
      return t('i18nWobba.machineCleanupUnconfirmed', { detail: detail ? `\n${detail}` : '' });
    default:
      return detail ? `${code}: ${detail}` : code;
  }
}
