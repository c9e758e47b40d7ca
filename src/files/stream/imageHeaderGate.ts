/**
 * Judges a file by its first bytes before it is decoded as a picture: a few kilobytes can unfold to more pixels than a
 * device has memory for.
 */
import { imagePixelSize } from '@/utils/imagePixelSize';

/** The bytes are no picture that may be decoded. */
export class ImageRefusedError extends Error {}

export type ImageAdmission = { ok: true } | { ok: false; reason: string };

/** Enough for the notes, colour profile and preview pictures that stand before the size in a camera's photo. */
export const IMAGE_HEADER_PREFIX_BYTES = 240_000;

/** The largest cameras of phones take 108 million; each takes four bytes of memory. */
const MAX_PIXELS = 120_000_000;

const ICON_START = [0, 0, 1, 0];

/** `complete` is false where `bytes` are only the beginning of the file. */
export function admitImageBytes(
  bytes: Uint8Array,
  { complete = true }: { complete?: boolean } = {},
): ImageAdmission {
  const head = bytes.subarray(0, IMAGE_HEADER_PREFIX_BYTES);
  const size = imagePixelSize(head);
  if (size) {
    if (size.width * size.height <= MAX_PIXELS) return { ok: true };
    return { ok: false, reason: `${size.width} × ${size.height} pixels are too many` };
  }
  if (ICON_START.every((byte, index) => head[index] === byte) || isSvg(head)) return { ok: true };
  // A photo's size may stand after the bytes that were read.
  const isJpegStart = head[0] === 0xff && head[1] === 0xd8;
  if (isJpegStart && (!complete || bytes.length > head.length)) return { ok: true };
  return { ok: false, reason: 'not a picture' };
}

function isSvg(head: Uint8Array): boolean {
  return (
    /^\s*</.test(new TextDecoder().decode(head.subarray(0, 64))) &&
    /<svg[\s>]/i.test(new TextDecoder().decode(head))
  );
}
