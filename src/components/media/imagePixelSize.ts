/** Reads the size of a PNG or JPEG image from its first bytes. */
import { decodeBase64 } from '@/encryption/base64';

export type PixelSize = { width: number; height: number };

/** Enough for the camera's notes and preview picture, which stand before a JPEG's frame. */
const HEADER_BASE64_CHARS = 98_304;

const PNG_SIGNATURE = 0x89504e47;
const PNG_HEADER_CHUNK = 0x49484452;
const JPEG_START = 0xffd8;
/** They lie among the markers that start a frame, and start none. */
const JPEG_TABLE_MARKERS = [0xc4, 0xc8, 0xcc];

export function imagePixelSizeFromBase64(base64: string): PixelSize | null {
  try {
    return imagePixelSize(decodeBase64(base64.slice(0, HEADER_BASE64_CHARS)));
  } catch {
    // What is no Base64 has no size.
    return null;
  }
}

export function imagePixelSize(bytes: Uint8Array): PixelSize | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const size = pngSize(view) ?? jpegSize(view);
  return size?.width && size.height ? size : null;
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
