/**
 * Mounts connectors in conversations and unmounts them, after a confirmation. A success shows in the conversation's
 * record.
 */
import { confirmUnmount } from '@/components/inbox/instanceActions';
import type { LoadRequest } from '@/loading/keyedLoader';
import { Modal } from '@/modal';
import {
  machineInboxBindSource,
  machineInboxConnectorTemplates,
  machineInboxSourceSessionsStrict,
  machineInboxSourceStatusStrict,
  machineInboxSubscriptionList,
  machineInboxUnbindSource,
} from '@/sync/ops/inboxSources';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { type InboxSources, mountConfirmationText, type SourceCandidate } from './sourceCandidates';

type Here = { machineId: string; sessionId: string };

/** The last two requests never reject, since the list still works without the connectors' names. */
export async function loadInboxSources(machineId: string, request: LoadRequest): Promise<InboxSources> {
  const [statuses, sessions, subscriptions, templates] = await Promise.all([
    machineInboxSourceStatusStrict(machineId, request),
    machineInboxSourceSessionsStrict(machineId, request),
    machineInboxSubscriptionList(machineId, request),
    machineInboxConnectorTemplates(machineId, request),
  ]);
  return { statuses, sessions, subscriptions, templates };
}

export async function mountSource(
  here: Here & { hasWidePermissions: boolean },
  candidate: SourceCandidate,
): Promise<void> {
  const { machineId, sessionId, hasWidePermissions } = here;
  const isConfirmed = await Modal.confirm(
    t('inbox.mountConfirmTitle', { name: candidate.displayName }),
    mountConfirmationText(candidate, hasWidePermissions),
    { confirmText: t('inbox.mountAction') },
  );
  if (!isConfirmed) return;
  const { answer: mounted, failure } = await outcomeOf(
    machineInboxBindSource(machineId, candidate.source, sessionId),
  );
  if (!mounted) Modal.alert(t('inbox.mountFailed'), failure);
  // A failure doesn't matter, since the list also refreshes itself later.
  if (mounted?.wobba?.changed) await refreshWobbas(machineId).catch(() => {});
}

export async function unmountSource(here: Here, source: string, name: string): Promise<void> {
  if (!(await confirmUnmount(here.machineId, name))) return;
  const { answer: isDone, failure } = await outcomeOf(machineInboxUnbindSource(here.machineId, source));
  if (!isDone) Modal.alert(t('inbox.unmountAllFailed'), failure ?? t('inbox.stillMounted', { name }));
}

/** Never rejects. `failure` is the text of an error. */
async function outcomeOf<Answer>(call: Promise<Answer>): Promise<{ answer?: Answer; failure?: string }> {
  return call.then(
    (answer) => ({ answer }),
    (error) => ({ failure: failureWords(error) }),
  );
}
