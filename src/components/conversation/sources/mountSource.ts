/** Mounts connectors in conversations and takes them off, after asking. The conversation's record tells of success. */
import { confirmUnmount } from '@/components/inbox/instanceActions';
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

/** Without their names, sources are still of use. */
export async function loadInboxSources(machineId: string): Promise<InboxSources> {
  const [statuses, sessions, subscriptions, templates] = await Promise.all([
    machineInboxSourceStatusStrict(machineId),
    machineInboxSourceSessionsStrict(machineId),
    machineInboxSubscriptionList(machineId),
    machineInboxConnectorTemplates(machineId),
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
    { confirmText: t('inbox.mountHere') },
  );
  if (!isConfirmed) return;
  const { answer: mounted, failure } = await asked(
    machineInboxBindSource(machineId, candidate.source, sessionId),
  );
  if (!mounted && (await isMounted(here, candidate.source)) !== true) {
    Modal.alert(t('inbox.mountFailed'), failure);
  }
  // The list refreshes by itself later, too.
  if (mounted?.wobba?.changed) await refreshWobbas(machineId).catch(() => {});
}

export async function unmountSource(here: Here, source: string, name: string): Promise<void> {
  if (!(await confirmUnmount(name))) return;
  const { answer: isDone, failure } = await asked(machineInboxUnbindSource(here.machineId, source));
  if (!isDone && (await isMounted(here, source)) !== false) {
    Modal.alert(t('inbox.unmountAllFailed'), failure ?? t('inbox.stillMounted', { name }));
  }
}

/** `failure` says in words why the machine could not be asked. */
async function asked<Answer>(call: Promise<Answer>): Promise<{ answer?: Answer; failure?: string }> {
  return call.then(
    (answer) => ({ answer }),
    (error) => ({ failure: failureWords(error) }),
  );
}

/** For when no good answer came: it may have been lost after the machine had done it. Null while nobody can tell. */
async function isMounted({ machineId, sessionId }: Here, source: string): Promise<boolean | null> {
  try {
    const mounts = await machineInboxSourceSessionsStrict(machineId);
    return mounts.some((mount) => mount.source === source && mount.sessionId === sessionId);
  } catch {
    return null;
  }
}
