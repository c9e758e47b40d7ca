import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { updateWobba } from '@/sync/personas/wobbaRefresh';
import { t } from '@/text';

/** Asks for a persona's new name. Sends nothing if it is empty or unchanged. */
export async function promptWobbaName(
  machineId: string,
  { id, name }: Pick<WobbaRecord, 'id' | 'name'>,
): Promise<void> {
  const answer = await Modal.prompt(t('thread.renameAction'), undefined, { defaultValue: name });
  const wanted = answer?.trim();
  if (wanted && wanted !== name) await runAction(() => updateWobba(machineId, id, { name: wanted }));
}
