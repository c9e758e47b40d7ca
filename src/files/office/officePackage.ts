/**
 * Unpacks an office document, which is an archive of XML and pictures. The sizes that the archive states may be false,
 * so the unpacked bytes are counted.
 */
import { Unzip, UnzipInflate } from 'fflate';
import { decodeBase64 } from '@/encryption/base64';
import { joinBytes } from '@/utils/joinBytes';
import { pause } from '@/utils/pause';

export type OfficePackage = {
  /** Undefined where there is none. A path begins at the root of the archive, with or without "/". */
  bytes(path: string): Uint8Array | undefined;
  text(path: string): string;
  paths: readonly string[];
};

const UNPACKED_MAX_BYTES = 100_000_000;
const PARTS_MAX = 20_000;
/** Unpacked between two counts: so little that even a zip bomb can't make much of it. */
const STEP_BYTES = 4096;
/** Unpacking yields to the screen after this many bytes. */
const REST_AFTER_BYTES = 2_000_000;

export async function openOfficePackage(
  base64: string,
  maxBytes = UNPACKED_MAX_BYTES,
): Promise<OfficePackage> {
  const archive = decodeBase64(base64);
  const parts = new Map<string, Uint8Array[]>();
  let unpacked = 0;
  const unzip = new Unzip((file) => {
    const pieces: Uint8Array[] = [];
    parts.set(file.name, pieces);
    if (parts.size > PARTS_MAX) throw new Error('The document has too many parts');
    file.ondata = (error, piece) => {
      if (error) throw error;
      unpacked += piece.length;
      if (unpacked > maxBytes) throw new Error('The document unfolds to more than can be shown');
      pieces.push(piece);
    };
    file.start();
  });
  unzip.register(UnzipInflate);
  for (let at = 0, restAt = REST_AFTER_BYTES; at < archive.length; at += STEP_BYTES) {
    unzip.push(archive.subarray(at, at + STEP_BYTES), at + STEP_BYTES >= archive.length);
    if (unpacked < restAt) continue;
    restAt = unpacked + REST_AFTER_BYTES;
    await pause(0);
  }
  if (parts.size === 0) throw new Error('Not an office document');

  const bytes = (path: string) => {
    const pieces = parts.get(path.replace(/^\//, ''));
    return pieces && joinBytes(pieces);
  };
  return {
    bytes,
    text: (path) => new TextDecoder().decode(bytes(path)),
    paths: [...parts.keys()],
  };
}
