import { Modal } from '@/modal';
import { machineUpdateMetadata } from '@/sync/ops/machineRecord';
import { storage } from '@/sync/store/storage';
import { type TextKey, t } from '@/text';
import { refreshMachines } from './refreshMachines';

export type RenameTexts = { title: TextKey; hint: TextKey; placeholder: TextKey };

/**
 * Asks for a machine's name; without one, the machine goes by its host name again. Gives the function that stores it,
 * or null when the user turns back.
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
  // Read again: the machine may have written its record while the dialog was open.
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
