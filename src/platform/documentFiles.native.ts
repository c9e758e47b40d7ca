/*
 * Opens a text document through the system's picker, and saves one to the app's documents before
 * offering it to other apps. The share sheet needs a file's address, so writing comes first.
 */
import { getDocumentAsync } from 'expo-document-picker';
import { File, Paths } from 'expo-file-system';
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { utiForMimeType } from '@/utils/saveRequest';
import type { DocumentToSave, PickedDocument, SavedDocument } from './documentFiles';

export type { DocumentToSave, PickedDocument, SavedDocument };

export async function pickTextDocument(types: readonly string[]): Promise<PickedDocument | null> {
  // The copy in the cache is a plain file, which can be read at once.
  const { assets } = await getDocumentAsync({ type: [...types], copyToCacheDirectory: true });
  // Cancelling yields no assets.
  if (!assets?.[0]) return null;
  const copy = new File(assets[0].uri);
  // The picker may not tell the size; the copy's own then counts.
  return { size: assets[0].size ?? copy.size, readText: () => copy.text() };
}

/** Replaces an earlier file of that name. The file stays in the app's documents after it was shared. */
export async function saveDocumentFile({
  fileName,
  text,
  mimeType,
  dialogTitle,
}: DocumentToSave): Promise<SavedDocument> {
  const file = new File(Paths.document, fileName);
  file.create({ overwrite: true });
  file.write(text);
  if (!(await isAvailableAsync())) return { kind: 'saved', uri: file.uri };
  await shareAsync(file.uri, { mimeType, UTI: utiForMimeType(mimeType), dialogTitle });
  return { kind: 'shared' };
}
