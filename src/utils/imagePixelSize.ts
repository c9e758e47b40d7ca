/** Reads the size of an image from its first bytes. */
import { decodeBase64 } from '@/encryption/base64';

export type PixelSize = { width: number; height: number };

/** Enough for the camera's notes and preview picture, which stand before a JPEG's frame. */
const HEADER_BASE64_CHARS = 98_304;

const PNG_SIGNATURE = 0x89504e47;
const PNG_HEADER_CHUNK = 0x49484452;
const JPEG_START = 0xffd8;
/** "ispe" */
const HEIF_SIZE_BOX = 0x69737065;
/** Markers within the range of those that start a frame, though they start none. */
const JPEG_TABLE_MARKERS = [0xc4, 0xc8, 0xcc];

export function imagePixelSizeFromBase64(base64: string): PixelSize | null {
  try {
    return imagePixelSize(decodeBase64(base64.slice(0, HEADER_BASE64_CHARS)));
  } catch {
    // What is no Base64 has no size.
    return null;
  }
}

/** Null when the bytes are no image, or end before its size. */
export function imagePixelSize(bytes: Uint8Array): PixelSize | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  for (const read of [pngSize, jpegSize, gifSize, webpSize, bmpSize, heifSize]) {
    const size = read(view);
    if (size?.width && size.height) return size;
  }
  return null;
}

function pngSize(view: DataView): PixelSize | null {
  const isPng =
    view.byteLength >= 24 && view.getUint32(0) === PNG_SIGNATURE && view.getUint32(12) === PNG_HEADER_CHUNK;
  return isPng ? { width: view.getUint32(16), height: view.getUint32(20) } : null;
}

function jpegSize(view: DataView): PixelSize | null {
  if (view.byteLength < 2 || view.getUint16(0) !== JPEG_START) return null;
  for (let at = 2; at + 9 < view.byteLength && view.getUint8(at) === 0xff; ) {
    const marker = view.getUint8(at + 1);
    if (marker >= 0xc0 && marker <= 0xcf && !JPEG_TABLE_MARKERS.includes(marker)) {
      return { width: view.getUint16(at + 7), height: view.getUint16(at + 5) };
    }
    const isFill = marker === 0xff;
    const standsAlone = marker === 0x01 || (marker >= 0xd0 && marker <= 0xd8);
    at += isFill ? 1 : standsAlone ? 2 : 2 + view.getUint16(at + 2);
  }
  return null;
}

function gifSize(view: DataView): PixelSize | null {
  if (view.byteLength < 10 || letters(view, 0, 3) !== 'GIF') return null;
  return { width: view.getUint16(6, true), height: view.getUint16(8, true) };
}

function webpSize(view: DataView): PixelSize | null {
  if (view.byteLength < 30 || letters(view, 0, 4) !== 'RIFF' || letters(view, 8, 4) !== 'WEBP') return null;
  switch (letters(view, 12, 4)) {
    case 'VP8X':
      return {
        width: (view.getUint32(24, true) & 0xffffff) + 1,
        height: (view.getUint32(26, true) >>> 8) + 1,
      };
    case 'VP8L': {
      const bits = view.getUint32(21, true);
      return { width: (bits & 0x3fff) + 1, height: ((bits >> 14) & 0x3fff) + 1 };
    }
    default:
      return { width: view.getUint16(26, true) & 0x3fff, height: view.getUint16(28, true) & 0x3fff };
  }
}

function bmpSize(view: DataView): PixelSize | null {
  if (view.byteLength < 26 || letters(view, 0, 2) !== 'BM') return null;
  // A negative height means that the rows begin at the top.
  return { width: Math.abs(view.getInt32(18, true)), height: Math.abs(view.getInt32(22, true)) };
}

/** AVIF and HEIC. Each picture in the file names its size, the parts of a large one too. */
function heifSize(view: DataView): PixelSize | null {
  if (view.byteLength < 12 || letters(view, 4, 4) !== 'ftyp') return null;
  let largest: PixelSize = { width: 0, height: 0 };
  for (let at = 12; at + 16 <= view.byteLength; at++) {
    if (view.getUint32(at) !== HEIF_SIZE_BOX) continue;
    const size = { width: view.getUint32(at + 8), height: view.getUint32(at + 12) };
    if (size.width * size.height > largest.width * largest.height) largest = size;
  }
  return largest;
}

function letters(view: DataView, from: number, count: number): string {
  return String.fromCharCode(...new Uint8Array(view.buffer, view.byteOffset + from, count));
}
