import { Modal } from '@/modal';
import { machineUpdateMetadata } from '@/sync/ops/machineRecord';
import { storage } from '@/sync/store/storage';
import { type TextKey, t } from '@/text';
import { refreshMachines } from './refreshMachines';

export type RenameTexts = { title: TextKey; hint: TextKey; placeholder: TextKey };

/**
 * Asks for a machine's new name. With an empty one, the machine is listed by its host name again. Resolves
 * with the function that saves it, or with null if the user cancels.
 */
export async function askMachineName(
  machineId: string,
  { title, hint, placeholder }: { title: string; hint: string; placeholder: string },
): Promise<(() => Promise<unknown>) | null> {
  const shown = storage.getState().machines.get(machineId)?.metadata;
  if (!shown) return null;
  const name = await Modal.prompt(title, hint, {
    defaultValue: shown.displayName ?? '',
    placeholder: shown.host || placeholder,
    confirmText: t('common.rename'),
  });
  // The record is read again, since the machine may have changed it while the dialog was open.
  const machine = storage.getState().machines.get(machineId);
  if (name === null || !machine?.metadata) return null;
  const metadata = { ...machine.metadata, displayName: name.trim() || undefined };
  return () => machineUpdateMetadata(machineId, metadata, machine.metadataVersion);
}

export async function renameMachine(machineId: string, texts: RenameTexts): Promise<void> {
  const save = await askMachineName(machineId, {
    title: t(texts.title),
    hint: t(texts.hint),
    placeholder: t(texts.placeholder),
  });
  if (!save) return;
  await save();
  await refreshMachines();
}
