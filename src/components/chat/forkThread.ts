import { Modal } from '@/modal';
import { machineCreateForkThreadDetailed } from '@/sync/ops/sessionSpawn';
import { t } from '@/text';

/** The new thread; null when the machine made none, which the user has been told. */
export async function forkThreadOrAlert(...fork: Parameters<typeof machineCreateForkThreadDetailed>) {
  const { session, error } = await machineCreateForkThreadDetailed(...fork);
  if (session?.id) return session;
  const lines = [t('chatList.forkFailedMessage'), error?.trim()];
  Modal.alert(t('chatList.forkFailedTitle'), lines.filter(Boolean).join('\n'));
  return null;
}
