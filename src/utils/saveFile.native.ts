import { Directory, File, Paths } from 'expo-file-system';
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { nativeHttpFileSize } from '@/files/stream/nativeHttpFileSize';
import { readHttpPreview } from '@/files/stream/relayFile';
import { MOBILE_DOWNLOAD_MAX_BYTES, mobileDownloadAllowed } from '@/sync/cache/fileCache';
import {
  type Base64ToSave,
  mimeTypeForFileName,
  type SaveResult,
  sanitizeFileName,
  saveResultOf,
  type UriToSave,
  utiForMimeType,
} from './saveRequest';

const BASE64_URI = /^data:([^,;]*)(?:;[^,;]*)*;base64,/;

/** The system doesn't report whether the user saved or sent the file. */
export function saveUriFile({ uri, isActive, ...request }: UriToSave): Promise<SaveResult> {
  const assertActive = () => {
    if (isActive?.() === false) throw new Error('File action cancelled');
  };
  return saveResultOf(async () => {
    assertActive();
    const [head, dataType] = BASE64_URI.exec(uri) ?? [];
    if (head) {
      const mimeType = request.mimeType || dataType;
      return shareBase64({ ...request, mimeType, base64: uri.slice(head.length) });
    }
    const name = sanitizeFileName(request.fileName);
    const file = uri.startsWith('file://')
      ? await fileNamed(name, new File(uri))
      : await downloaded(uri, name, assertActive);
    assertActive();
    await assertSharing(file);
    assertActive();
    const mimeType = request.mimeType ?? mimeTypeForFileName(name);
    await share(file, mimeType, request.dialogTitle ?? name);
  });
}

export function saveBase64File(request: Base64ToSave): Promise<SaveResult> {
  return saveResultOf(() => shareBase64(request));
}

async function shareBase64({ base64, fileName, mimeType, dialogTitle }: Base64ToSave): Promise<void> {
  const name = sanitizeFileName(fileName);
  const file = newFile(name);
  file.write(base64, { encoding: 'base64' });
  await assertSharing(file);
  await share(file, mimeType || 'application/octet-stream', dialogTitle ?? name);
}

async function downloaded(uri: string, name: string, assertActive: () => void): Promise<File> {
  await nativeHttpFileSize(uri);
  assertActive();
  const bytes = await readHttpPreview(uri, MOBILE_DOWNLOAD_MAX_BYTES);
  assertActive();
  const file = newFile(name);
  file.write(bytes);
  return file;
}

/** Copies the file if its name differs, since other apps see that name. */
async function fileNamed(name: string, file: File): Promise<File> {
  if (!mobileDownloadAllowed(file.size)) throw new Error('Mobile downloads are limited to 50 MiB');
  if (file.name === encodeURIComponent(name)) return file;
  const copy = newFile(name);
  copy.write(await file.bytes());
  return copy;
}

/** Replaces an earlier file of that name, in a folder of its own, so that no other cached file is replaced. */
function newFile(name: string): File {
  const file = new File(new Directory(Paths.cache, 'saved-files'), name);
  file.create({ intermediates: true, overwrite: true });
  return file;
}

async function assertSharing({ uri }: File): Promise<void> {
  if (!(await isAvailableAsync())) throw new Error(`Sharing unavailable. Saved to ${uri}`);
}

function share({ uri }: File, mimeType: string | undefined, dialogTitle: string): Promise<void> {
  return shareAsync(uri, { mimeType, UTI: mimeType && utiForMimeType(mimeType), dialogTitle });
}
