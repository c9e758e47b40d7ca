/** Hands a file to the user: browsers and desktop windows download it, phones open the share sheet. */
import { decodeBase64 } from '@/encryption/base64';
import { readHttpPieces } from '@/files/stream/relayFile';
import { downloadFile } from '@/platform/documentFiles';
import { openExternalUrl } from './openExternalUrl';
import {
  type Base64ToSave,
  mimeTypeForFileName,
  type SaveResult,
  sanitizeFileName,
  saveResultOf,
  type UriToSave,
} from './saveRequest';

/** Never rejects, like `saveBase64File`: an error is part of the result. */
export function saveUriFile({ uri, isActive, ...file }: UriToSave): Promise<SaveResult> {
  const assertActive = () => {
    if (isActive?.() === false) throw new Error('File action cancelled');
  };
  return saveResultOf(async () => {
    assertActive();
    const content = /^https?:/i.test(uri) ? await downloaded(uri) : await (await fetch(uri)).blob();
    assertActive();
    download(content, { ...file, mimeType: file.mimeType ?? content.type });
  });
}

export function saveBase64File({ base64, ...file }: Base64ToSave): Promise<SaveResult> {
  return saveResultOf(async () => download(decodeBase64(base64), file));
}

async function downloaded(url: string): Promise<Blob> {
  try {
    return new Blob(await readHttpPieces(url, Number.POSITIVE_INFINITY));
  } catch (error) {
    // Browsers fail like this when the server sends no CORS headers. They can still show the file themselves.
    if (!(error instanceof TypeError)) throw error;
    await openExternalUrl(url);
    throw new Error(
      "Its server doesn't let the app read it. It opens in the browser, from where it can be saved.",
    );
  }
}

function download(content: BlobPart, { fileName, mimeType }: Omit<Base64ToSave, 'base64'>): void {
  const name = sanitizeFileName(fileName);
  downloadFile(content, name, mimeType || mimeTypeForFileName(name) || 'application/octet-stream');
}
