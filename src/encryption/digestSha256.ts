import { sha256 } from './sha256';

/** SHA-256 of a whole file, by the platform's own code where it has one. */
export async function digestSha256(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  // Pages that were loaded over plain HTTP have no `crypto.subtle`.
  const digest = await globalThis.crypto?.subtle?.digest('SHA-256', bytes).catch(() => null);
  return digest ? new Uint8Array(digest) : sha256(bytes);
}
