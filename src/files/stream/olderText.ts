export type OlderEncoding = 'gb18030' | 'windows-1252';

/** Null when the bytes are no text in this encoding. */
export async function olderText(
  bytes: Uint8Array<ArrayBuffer>,
  encoding: OlderEncoding,
): Promise<string | null> {
  try {
    return new TextDecoder(encoding, { fatal: true }).decode(bytes);
  } catch {
    return null;
  }
}
