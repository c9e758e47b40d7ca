/** Text documents that the user opens, saves and hands to other apps. */
import { bytesAddress } from './fileAddress';
import { chooseFiles } from './mediaPicker';

export type PickedDocument = {
  /** In bytes, so that nothing huge is read by mistake. */
  size: number;
  readText(): Promise<string>;
};

export type DocumentToSave = {
  fileName: string;
  text: string;
  mimeType: string;
  /** The title of the share sheet on phones. */
  dialogTitle: string;
};

/** "shared" when the file was handed on; else the address where it was saved and stays. */
export type SavedDocument = { kind: 'shared' } | { kind: 'saved'; uri: string };

/** How long the address stays valid, since a browser reads the file some time after the click. */
const ADDRESS_LIFE_MS = 60_000;

/** Null when the user chooses nothing. The types are a proposal: the user may choose another file. */
export async function pickTextDocument(types: readonly string[]): Promise<PickedDocument | null> {
  const [file] = await chooseFiles(types.join(), false);
  return file ? { size: file.size, readText: () => file.text() } : null;
}

export async function saveDocumentFile({ fileName, text, mimeType }: DocumentToSave): Promise<SavedDocument> {
  downloadFile(text, fileName, mimeType);
  return { kind: 'shared' };
}

/** Only in browsers. */
export function downloadFile(content: BlobPart, name: string, type: string): void {
  const address = bytesAddress(new Blob([content], { type }));
  Object.assign(document.createElement('a'), { href: address, download: name }).click();
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFE_MS);
}
