/** Hands a file to the user: browsers and desktop windows download it, phones open the share sheet. */
import { decodeBase64 } from '@/encryption/base64';
import {
  type Base64ToSave,
  mimeTypeForFileName,
  type SaveResult,
  sanitizeFileName,
  saveResultOf,
  type UriToSave,
} from './saveRequest';

/** A browser reads the file some time after the click. */
const ADDRESS_LIFE_MS = 60_000;

/** Never fails, like the other: what went wrong is in the result. */
export function saveUriFile({ uri, isActive, ...file }: UriToSave): Promise<SaveResult> {
  const assertActive = () => {
    if (isActive?.() === false) throw new Error('File action cancelled');
  };
  return saveResultOf(async () => {
    assertActive();
    const response = await fetch(uri);
    if (!response.ok) throw new Error(`HTTP ${response.status}`);
    const content = await response.blob();
    assertActive();
    download(content, { ...file, mimeType: file.mimeType ?? content.type });
  });
}

export function saveBase64File({ base64, ...file }: Base64ToSave): Promise<SaveResult> {
  return saveResultOf(async () => download(decodeBase64(base64), file));
}

function download(content: BlobPart, { fileName, mimeType }: Omit<Base64ToSave, 'base64'>): void {
  const name = sanitizeFileName(fileName);
  const type = mimeType || mimeTypeForFileName(name) || 'application/octet-stream';
  const address = URL.createObjectURL(new Blob([content], { type }));
  Object.assign(document.createElement('a'), { href: address, download: name }).click();
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFE_MS);
}
