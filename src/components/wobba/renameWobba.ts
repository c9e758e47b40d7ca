import { mayReplaceNewer } from '@/hooks/editedFields';
import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { refreshWobbas, updateWobba } from '@/sync/personas/wobbaRefresh';
import { t } from '@/text';

/** Asks for a persona's new name. Sends nothing if it is empty or unchanged. */
export async function promptWobbaName(
  machineId: string,
  { id, name }: Pick<WobbaRecord, 'id' | 'name'>,
): Promise<void> {
  const answer = await Modal.prompt(t('thread.renameAction'), undefined, { defaultValue: name });
  const wanted = answer?.trim();
  if (wanted && wanted !== name) await runAction(() => saveWobbaName(machineId, { id, name }, wanted));
}

/**
 * `name` is what the user has seen before: a name that was given meanwhile is replaced only if they agree. Resolves with
 * whether the new one was saved.
 */
export async function saveWobbaName(
  machineId: string,
  { id, name }: Pick<WobbaRecord, 'id' | 'name'>,
  wanted: string,
): Promise<boolean> {
  const listed = (await refreshWobbas(machineId)).find((wobba) => wobba.id === id)?.name ?? name;
  const isNewer = listed !== name && listed !== wanted;
  if (!(await mayReplaceNewer(isNewer ? [listed] : []))) return false;
  await updateWobba(machineId, id, { name: wanted });
  return true;
}
