/** Fetches a picture into the browser's memory. The caller must release its address with `revokeImageBlobUrl`. */
import { fileAddress } from '@/platform/fileAddress';
import { admitImageBytes, IMAGE_HEADER_PREFIX_BYTES, ImageRefusedError } from './imageHeaderGate';
import { type FailedRead, failedRead, type RelayRead, readPieces } from './relayFile';

export const STREAM_WEB_IMAGE_MAX_BYTES = 33_554_432;

export type ImageFetchResult = { ok: true; blobUrl: string; mime: string | null } | FailedRead;

const IMAGE = { noun: 'image', stalled: 'Image stream read stalled' };

/** Never rejects: an error is part of the result. `mime` defaults to the type that the server names. */
export async function fetchImageToBlobUrl({
  mime: declaredMime,
  ...read
}: Omit<RelayRead, 'maxBytes'> & { mime?: string; maxBytes?: number }): Promise<ImageFetchResult> {
  try {
    const pieces: Uint8Array<ArrayBuffer>[] = [];
    const found = await readPieces(
      { maxBytes: STREAM_WEB_IMAGE_MAX_BYTES, ...read },
      (piece) => pieces.push(piece),
      IMAGE,
    );
    const mime = declaredMime ?? found.mime;
    const image = new Blob(pieces, { type: mime ?? '' });
    const head = new Uint8Array(await image.slice(0, IMAGE_HEADER_PREFIX_BYTES).arrayBuffer());
    const admission = admitImageBytes(head, { complete: head.length === image.size });
    if (!admission.ok) throw new ImageRefusedError(admission.reason);
    return { ok: true, blobUrl: await fileAddress(image), mime };
  } catch (error) {
    return failedRead(error, read.signal);
  }
}

export function revokeImageBlobUrl(url: string | null | undefined): void {
  if (url) URL.revokeObjectURL(url);
}
