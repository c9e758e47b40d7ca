/** Fetches an attachment of a message, within the limits of its preview and of the device. */
import { getFileDownloadUrl } from '@/components/media/fileDownloadUrls';
import { decodeBase64 } from '@/encryption/base64';
import { fileText } from '@/files/stream/fileText';
import { admitImageBytes, IMAGE_HEADER_PREFIX_BYTES } from '@/files/stream/imageHeaderGate';
import { MobileFileTooLargeError, nativeHttpFileSize } from '@/files/stream/nativeHttpFileSize';
import { fetchRelayFileToBase64, readHttpPreview } from '@/files/stream/relayFile';
import { platformName } from '@/platform/runningApp';
import { mobileDownloadAllowed, nativePreviewBudget } from '@/sync/cache/fileCache';
import { previewKindForPath, UNKNOWN_KIND_MAX_BYTES } from '@/utils/filePreview';
import type { NativeFile } from '../viewer/NativeFilePreview';
import { openOfficeFile } from '../viewer/openOfficeFile';

export type AttachmentFile = { url: string; size: number };

export type AttachmentContent =
  | { kind: 'text'; text: string }
  | { kind: 'image'; uri: string }
  | { kind: 'native'; file: NativeFile }
  | { kind: 'refused'; reason: 'binary' | 'mobileLimit' | 'previewLimit' };

/** `fileId` counts before `sourceUrl`. */
export async function findAttachment(
  source: { fileId?: string; sourceUrl?: string },
  signal: AbortSignal,
): Promise<AttachmentFile> {
  const url = source.fileId ? (await getFileDownloadUrl(source.fileId)).url : source.sourceUrl;
  if (!url || !/^https?:\/\//i.test(url)) throw new Error('The file has no address');
  try {
    return { url, size: await nativeHttpFileSize(url, signal) };
  } catch (error) {
    if (error instanceof MobileFileTooLargeError) return { url, size: error.size };
    throw error;
  }
}

/** Browsers save a file of any size. */
export function canSaveAttachment({ size }: AttachmentFile): boolean {
  return platformName() === 'web' || mobileDownloadAllowed(size);
}

export async function readAttachment(
  { url, size }: AttachmentFile,
  name: string,
  signal: AbortSignal,
): Promise<AttachmentContent> {
  const kind = previewKindForPath(name);
  const isPlayed = kind === 'video' || kind === 'audio';
  // Browsers stream video and audio, whatever their size.
  const maxBytes =
    isPlayed && platformName() === 'web'
      ? Number.POSITIVE_INFINITY
      : nativePreviewBudget(kind === 'web' ? 'html' : kind);
  if (platformName() !== 'web' && !mobileDownloadAllowed(size)) {
    return { kind: 'refused', reason: 'mobileLimit' };
  }
  if (kind !== 'binary' && size > maxBytes) return { kind: 'refused', reason: 'previewLimit' };

  switch (kind) {
    case 'binary':
    case 'text':
    case 'web': {
      const isUnknown = kind === 'binary';
      if (isUnknown && size > UNKNOWN_KIND_MAX_BYTES) return { kind: 'refused', reason: 'binary' };
      const limit = isUnknown ? UNKNOWN_KIND_MAX_BYTES : maxBytes;
      const bytes = await readHttpPreview(url, limit, signal).catch((error: unknown) => {
        // Servers don't serve a part of an empty file.
        if (size === 0 && !signal.aborted) return new Uint8Array();
        throw error;
      });
      const text = await fileText(bytes);
      if (text === null && isUnknown) return { kind: 'refused', reason: 'binary' };
      return { kind: 'text', text: text ?? new TextDecoder().decode(bytes) };
    }
    case 'image': {
      const base64 = await readBase64(url, maxBytes, signal);
      const head = decodeBase64(base64.slice(0, (IMAGE_HEADER_PREFIX_BYTES / 3) * 4));
      const admission = admitImageBytes(head, { complete: false });
      if (!admission.ok) throw new Error(admission.reason);
      return { kind: 'image', uri: imageUri(name, base64) };
    }
    case 'office': {
      const base64 = await readBase64(url, maxBytes, signal);
      const page = await openOfficeFile(name, base64).catch(() => null);
      return page ? { kind: 'native', file: page } : { kind: 'refused', reason: 'binary' };
    }
    case 'pdf':
    case 'video':
    case 'audio':
      return { kind: 'native', file: { kind, uri: url } };
  }
}

/** The file's extension serves as the MIME subtype, which it is for all kinds of image but SVG. */
export function imageUri(name: string, base64: string): string {
  const extension = name.slice(name.lastIndexOf('.') + 1);
  return `data:image/${/^svg$/i.test(extension) ? 'svg+xml' : extension};base64,${base64}`;
}

/** Encodes the file while it arrives: a large one would block the screen if that were done at once. */
async function readBase64(url: string, maxBytes: number, signal: AbortSignal): Promise<string> {
  const file = await fetchRelayFileToBase64({ url, maxBytes, signal });
  if (!file.ok) throw file.failure;
  return file.base64;
}
