import { Modal } from '@/modal';
import { machineUpdateMetadata } from '@/sync/ops/machineRecord';
import { storage } from '@/sync/store/storage';
import type { Machine } from '@/sync/store/types';
import { type TextKey, t } from '@/text';
import { refreshMachines } from './refreshMachines';

export type RenameTexts = { title: TextKey; hint: TextKey; placeholder: TextKey };

/** Asks for a name and stores it; without one, the machine goes by its host name again. */
export async function renameMachine({ id, metadata }: Machine, texts: RenameTexts): Promise<void> {
  if (!metadata) return;
  const name = await Modal.prompt(t(texts.title), t(texts.hint), {
    defaultValue: metadata.displayName ?? '',
    placeholder: metadata.host || t(texts.placeholder),
    cancelText: t('common.cancel'),
    confirmText: t('common.rename'),
  });
  // Read again: the machine may have written its record while the dialog was open.
  const machine = storage.getState().machines.get(id);
  if (name === null || !machine?.metadata) return;
  await machineUpdateMetadata(
    id,
    { ...machine.metadata, displayName: name.trim() || undefined },
    machine.metadataVersion,
  );
  await refreshMachines();
}
