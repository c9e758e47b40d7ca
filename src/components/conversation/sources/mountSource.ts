/** Mounts connectors in conversations and takes them off, after asking. The conversation's record tells the outcome. */
import { confirmUnmount } from '@/components/inbox/instanceActions';
import { Modal } from '@/modal';
import {
  machineInboxBindSource,
  machineInboxConnectorTemplates,
  machineInboxSourceSessions,
  machineInboxSourceStatus,
  machineInboxSubscriptionList,
  machineInboxUnbindSource,
} from '@/sync/ops/inboxSources';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { t } from '@/text';
import { type InboxSources, mountConfirmationText, type SourceCandidate } from './sourceCandidates';

export async function loadInboxSources(machineId: string): Promise<InboxSources> {
  const [statuses, sessions, subscriptions, templates] = await Promise.all([
    machineInboxSourceStatus(machineId),
    machineInboxSourceSessions(machineId),
    machineInboxSubscriptionList(machineId),
    machineInboxConnectorTemplates(machineId),
  ]);
  return { statuses, sessions, subscriptions, templates };
}

export async function mountSource(
  here: { machineId: string; sessionId: string; hasWidePermissions: boolean },
  candidate: SourceCandidate,
): Promise<void> {
  const { machineId, sessionId, hasWidePermissions } = here;
  const isConfirmed = await Modal.confirm(
    t('inbox.mountConfirmTitle', { name: candidate.displayName }),
    mountConfirmationText(candidate, hasWidePermissions),
    { confirmText: t('inbox.mountAction') },
  );
  if (!isConfirmed) return;
  const mounted = await machineInboxBindSource(machineId, candidate.source, sessionId);
  if (!mounted) Modal.alert(t('inbox.mountFailed'));
  // The list refreshes by itself later, too.
  else if (mounted.wobba?.changed) await refreshWobbas(machineId).catch(() => {});
}

export async function unmountSource(machineId: string, source: string, name: string): Promise<void> {
  if (await confirmUnmount(name)) await machineInboxUnbindSource(machineId, source);
}
