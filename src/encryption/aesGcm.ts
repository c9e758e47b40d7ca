/** AES-256-GCM for texts and for bytes that hold a text. Keys are Base64. */
import { decryptTextAesGcm, encryptTextAesGcm } from '@/platform/cryptoPrimitives';
import { decodeBase64, encodeBase64 } from './base64';

export function encryptAESGCMString(plaintext: string, key: string): Promise<string> {
  return encryptTextAesGcm(plaintext, key);
}

/** White space around the text is lost. */
export async function decryptAESGCMString(text: string, key: string): Promise<string> {
  return (await decryptTextAesGcm(text, key)).trim();
}

/** Rejects bytes that are no UTF-8 text, since decryption could not restore them. */
export async function encryptAESGCM(bytes: Uint8Array, key: string): Promise<Uint8Array> {
  const plaintext = new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  return decodeBase64((await encryptAESGCMString(plaintext, key)).trim());
}

/** Null for an empty text. */
export async function decryptAESGCM(bytes: Uint8Array, key: string): Promise<Uint8Array | null> {
  const plaintext = await decryptAESGCMString(encodeBase64(bytes), key);
  return plaintext ? new TextEncoder().encode(plaintext) : null;
}
