import { Modal } from '@/modal';
import type { machineCreateForkThreadDetailed } from '@/sync/ops/sessionSpawn';
import { t } from '@/text';

/** Resolves to the new thread, or to null after an alert if the machine made none. */
export async function forkThreadOrAlert(...fork: Parameters<typeof machineCreateForkThreadDetailed>) {
  // The first screen does without it.
  const { machineCreateForkThreadDetailed } = await import('@/sync/ops/sessionSpawn');
  const { session, error } = await machineCreateForkThreadDetailed(...fork);
  if (session?.id) return session;
  const lines = [t('chatList.forkFailedMessage'), error?.trim()];
  Modal.alert(t('chatList.forkFailedTitle'), lines.filter(Boolean).join('\n'));
  return null;
}
