/**
 * Renames and deletes a connector. Both first read its state from the machine and send it back with the change, so that
 * the machine refuses to change anything else. They show their errors themselves.
 */
import { Modal } from '@/modal/modalManager';
import { connectorPlatformDisplayName } from '@/sync/inbox/connectorNames';
import { type ConnectorInstance, isOwnConnector } from '@/sync/inbox/instanceDetailModel';
import { askAbout } from '@/sync/machines/machineInWords';
import {
  type ConnectorDeletePreflight,
  machineInboxConnectorDeletePreflight,
  machineInboxDeleteConnector,
  machineInboxRenameConnector,
} from '@/sync/ops/inboxConnectors';
import type { ConnectorTemplate } from '@/sync/ops/inboxSources';
import { getCurrentLanguage, t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { type ConnectorScreen, openAgentDraft } from './agentDraft';

/**
 * Both actions take this. They await reload after the machine has refused as well as after a
 * change, so it has to cope with a connector that is already gone.
 */
type ManagedConnector = {
  machineId: string;
  sourceId: string;
  /** Reloads the lists that the screen shows. */
  reload: () => Promise<unknown>;
};

type Deletion = {
  templates: readonly ConnectorTemplate[];
  /** Called before the lists reload. */
  onDeleted: () => void;
};

/**
 * Fills the gap in the texts for a value that is missing or empty, since the places that use it
 * test with ||.
 */
const UNKNOWN = '-';

/** The props with which the details of a source offer to rename and delete it. */
export function managementOf(
  { machineId, changes, onNoDraft }: ConnectorScreen,
  instance: ConnectorInstance,
  { reload, ...deletion }: Pick<ManagedConnector, 'reload'> & Deletion,
) {
  const { sourceId } = instance;
  // The prefix keeps the two actions on one source apart: for the sourceId "a" the keys are
  // "rename:a" and "delete:a", so each has a busy flag of its own.
  const [renameRow, deleteRow] = [`rename:${sourceId}`, `delete:${sourceId}`];
  const busy = { renaming: changes.isBusy(renameRow), deleting: changes.isBusy(deleteRow) };
  // Here the result has the busy flags alone, so whoever takes it must treat onRename and onDelete
  // as optional.
  if (!machineId || !isOwnConnector(instance)) return busy;
  const managed = { machineId, sourceId, reload };
  return {
    ...busy,
    onRename: () => void changes.run(() => renameConnector(managed), { row: renameRow }),
    // deleteConnector catches nothing itself. A rejection, such as one from opening the agent's
    // draft at its end, passes to changes.run, which is given onNoDraft as its onFailure.
    onDelete: () =>
      void changes.run(() => deleteConnector({ ...managed, ...deletion }), {
        row: deleteRow,
        onFailure: onNoDraft,
      }),
  };
}

export async function renameConnector({ machineId, sourceId, reload }: ManagedConnector): Promise<void> {
  const fail = (reason: string) => Modal.alert(t('inbox.connectorRenameFailed'), failureWords(reason));
  // The preflight for a deletion serves the rename too, because it brings the present name, the
  // cloud ownership and the updatedAt that has to go back with the new name.
  const preflight = await machineInboxConnectorDeletePreflight(machineId, sourceId);
  if (!preflight.success) {
    fail(preflight.error);
    // It may have been deleted elsewhere.
    await reload();
    return;
  }
  const { source, displayName, externalId, updatedAt, cloudOwnership } = preflight.data;
  if (cloudOwnership) {
    Modal.alert(t('inbox.connectorRenameCloudBlockedTitle'), t('inbox.connectorRenameCloudBlockedBody'));
    return;
  }

  const typed = await Modal.prompt(
    t('inbox.connectorRenameTitle'),
    askAbout(machineId, t('inbox.connectorRenameMessage', { source, externalId: externalId || UNKNOWN })),
    {
      defaultValue: displayName || source,
      placeholder: t('inbox.connectorRenamePlaceholder'),
      confirmText: t('common.rename'),
    },
  );
  const name = typed?.trim();
  // A prompt that yields no text ends quietly, as does " Post " for a connector already called
  // "Post". Blanks alone trim to "", which must reach the next line even if displayName is "" too;
  // hence the test of name before the comparison. If there is no displayName, accepting the
  // proposed source does send a rename.
  if (name === undefined || (name && name === displayName)) return;
  if (!name) return fail(t('inbox.connectorRenameEmpty'));

  // This updatedAt was read before the prompt opened. Reading it afresh here would hide a change
  // that was made while the user typed.
  const answer = await machineInboxRenameConnector(machineId, { source, updatedAt, displayName: name });
  if (!answer.success) fail(answer.error);
  await reload();
}

export async function deleteConnector({
  machineId,
  sourceId,
  reload,
  templates,
  onDeleted,
}: ManagedConnector & Deletion): Promise<void> {
  const fail = (reason: string) => Modal.alert(t('inbox.connectorDeleteFailed'), failureWords(reason));
  const preflight = await machineInboxConnectorDeletePreflight(machineId, sourceId);
  if (!preflight.success) {
    fail(preflight.error);
    // It may have been deleted elsewhere.
    await reload();
    return;
  }
  const connector = preflight.data;
  // Only an explicit false blocks, so a preflight without canDelete lets the deletion go on unless
  // there is a cloudOwnership. With false but no cloudOwnership, the text gets the status
  // "cloud-owned".
  if (connector.canDelete === false || connector.cloudOwnership) {
    const status = connector.cloudOwnership?.status || 'cloud-owned';
    Modal.alert(
      t('inbox.connectorDeleteCloudBlockedTitle'),
      t('inbox.connectorDeleteCloudBlockedBody', { status }),
    );
    return;
  }
  if (!(await confirmDelete(machineId, connector, templates))) return;

  const answer = await machineInboxDeleteConnector(machineId, connector);
  if (!answer.success) {
    fail(answer.error);
    await reload();
    return;
  }
  // onDeleted runs while the lists still hold the connector, and the question about the bot waits
  // until they have reloaded. If the reload rejects, that question doesn't appear.
  onDeleted();
  await reload();
  await offerBotCleanup(machineId, connector);
}

function confirmDelete(
  machineId: string,
  connector: ConnectorDeletePreflight,
  templates: readonly ConnectorTemplate[],
): Promise<boolean> {
  const { source, displayName, platform = '', externalId, listenerState, sessionId } = connector;
  return Modal.confirm(
    t('inbox.connectorDeleteConfirmTitle', { name: displayName || source }),
    askAbout(
      machineId,
      t('inbox.connectorDeleteConfirmBody', {
        platform: connectorPlatformDisplayName(platform, templates, getCurrentLanguage()),
        source,
        externalId: externalId || UNKNOWN,
        listener: t('inbox.connectorDeleteListenerState', { state: listenerState || UNKNOWN }),
        session: sessionId
          ? t('inbox.connectorDeleteSessionBound', { session: sessionId })
          : t('inbox.connectorDeleteSessionUnbound'),
        credential: connector.credentialConfigured
          ? t('inbox.connectorDeleteCredentialConfigured')
          : t('inbox.connectorDeleteCredentialMissing'),
      }),
    ),
    { confirmText: t('inbox.connectorDeleteAction'), destructive: true },
  );
}

/** The bot stays with its provider, where only the agent has the tools to find it. */
async function offerBotCleanup(machineId: string, connector: ConnectorDeletePreflight): Promise<void> {
  const { source, platform = '', displayName } = connector;
  const externalId = connector.externalId || UNKNOWN;
  const isWanted = await Modal.confirm(
    t('inbox.connectorDeleteDoneTitle'),
    askAbout(machineId, t('inbox.connectorDeleteDoneBody', { platform, externalId })),
    { confirmText: t('inbox.connectorDeleteBotCleanupAction') },
  );
  if (!isWanted) return;
  const bot = { platform, source, externalId, displayName: displayName || source };
  await openAgentDraft(machineId, t('inbox.connectorDeleteBotAgentPrompt', bot));
}
