/** Writes to the desktop host whether a conversation wants its pane open, and applies the answer. */
import { Modal } from '@/modal/modalManager';
import { t } from '@/text';
import { isTauri } from '@/utils/tauri';
import { dismissedPaneOwners, paneAdmission, paneOpenIntentWrites } from './paneAdmission';
import { paneHost } from './paneHost';
import { expectNativeClose, forgetPaneClose } from './paneLifecycle';
import { capturePaneRecoveryScope, paneRecoverySequence, usePaneAuthorityRecovery } from './paneRecovery';
import { isPaneAuthorityReady, markPaneAuthorityReady } from './paneScopes';
import { changePane } from './paneStore';
import { closeUnknownPaneProjection, reconcileCefPaneAuthority } from './paneSync';
import { DOCKED } from './paneTabs';
import { isPresentationRevision } from './presentationAdmission';

/**
 * Does nothing for a blank id or outside the desktop host. The requested state reaches the store
 * only after the host has answered, and not at all if the scope captured before the write is no
 * longer current by then. A failed write rejects.
 */
export async function setNativeCefBrowserPaneSessionOpen(sessionId: string, open: boolean): Promise<void> {
  const owner = sessionId.trim();
  if (!owner || !isTauri()) return;
  const isCurrent = capturePaneRecoveryScope(owner);
  const revision = await writeOpenIntent(owner, open);
  if (!isCurrent()) return;

  markPaneAuthorityReady(owner);
  const requested = { revision, open, presentation: DOCKED, dismissed: !open };
  // From here on the observation that commit returns is applied, not the request, so the store and
  // the expected native close both follow what was admitted.
  const { persistence, ...observation } = paneAdmission.commit(owner, requested);
  if (observation.dismissed) {
    dismissedPaneOwners.add(owner);
    expectNativeClose(owner);
  } else forgetPaneClose(owner);
  changePane(owner, (pane) => ({
    ...pane,
    open: observation.open,
    presentation: observation.presentation ?? pane.presentation,
  }));
  if (persistence === 'volatile') await recoverFromVolatileWrite(owner, isCurrent);
}

/** Resolves with the host's number for the change. */
async function writeOpenIntent(sessionId: string, open: boolean): Promise<number> {
  // Each call makes a distinct symbol, even for the same id, so an earlier write that still waits
  // can tell that a later one has replaced it.
  const write = Symbol(sessionId);
  const isNewest = () => paneOpenIntentWrites.get(sessionId) === write;
  paneOpenIntentWrites.set(sessionId, write);
  try {
    const revision = await paneHost.setSessionPaneOpen(sessionId, open);
    if (isPresentationRevision(revision)) return revision;
    throw new Error('pane open ACK missing canonical presentationRevision');
  } catch (error) {
    // An older write that fails must not undo what a newer one is doing, and a conversation whose
    // authority is ready keeps the state it has.
    if (isNewest() && !isPaneAuthorityReady(sessionId)) {
      paneAdmission.invalidate(sessionId);
      closeUnknownPaneProjection(sessionId);
    }
    throw error;
  } finally {
    // An older write that ends late would otherwise remove the entry of the newer one.
    if (isNewest()) paneOpenIntentWrites.delete(sessionId);
  }
}

/**
 * The other windows could not be notified of the change. The host is read once more, and the failure reaches the user.
 */
async function recoverFromVolatileWrite(sessionId: string, isCurrent: () => boolean): Promise<never> {
  // The sequence is taken once the read has started, so any change of it while the read is in
  // flight suppresses the alert.
  const read = reconcileCefPaneAuthority(sessionId);
  const sequence = paneRecoverySequence();
  await read;
  const isNewest = () =>
    isCurrent() &&
    sequence === paneRecoverySequence() &&
    usePaneAuthorityRecovery.getState().owner === sessionId;
  if (isNewest()) {
    const readAgain = () => {
      if (isNewest()) void reconcileCefPaneAuthority(sessionId);
    };
    Modal.alert(t('i18nFinal.paneAuthorityComplete'), t('i18nFinal.panePersistenceFailed'), [
      { text: t('i18nFinal.later'), style: 'cancel' },
      { text: t('i18nFinal.reread'), onPress: readAgain },
    ]);
  }
  // The promise rejects even when the read succeeds, although the store already holds the change.
  throw new Error(
    'pane authority ACK committed, but shared observation storage failed; reload requires canonical world refresh',
  );
}
