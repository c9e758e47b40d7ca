/** HMAC-SHA512 and AES-GCM, the same on all platforms. Loads its libraries at once: only import it from what loads on demand. */
import { gcm } from '@noble/ciphers/aes.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { secureRandomBytes } from '@/encryption/randomBytes';

const KEY_BYTES = 32;
const NONCE_BYTES = 12;

export async function hmacSha512(key: Uint8Array, message: Uint8Array): Promise<Uint8Array> {
  return hmac(sha512, key, message);
}

/** Resolves to the nonce, the encrypted text and the tag of 16 bytes, together in Base64. */
export async function encryptTextAesGcm(text: string, key: string): Promise<string> {
  const nonce = secureRandomBytes(NONCE_BYTES);
  const sealed = gcm(aes256Key(key), nonce).encrypt(new TextEncoder().encode(text));
  const message = new Uint8Array(NONCE_BYTES + sealed.length);
  message.set(nonce);
  message.set(sealed, NONCE_BYTES);
  return encodeBase64(message);
}

/** Rejects when the key is wrong or the message was changed. */
export async function decryptTextAesGcm(message: string, key: string): Promise<string> {
  const bytes = decodeBase64(message);
  const cipher = gcm(aes256Key(key), bytes.subarray(0, NONCE_BYTES));
  return new TextDecoder().decode(cipher.decrypt(bytes.subarray(NONCE_BYTES)));
}

/** The library would take shorter keys for AES-128 and AES-192. */
function aes256Key(key: string): Uint8Array {
  const bytes = decodeBase64(key);
  if (bytes.length !== KEY_BYTES)
    throw new Error(`An AES-256 key has ${KEY_BYTES} bytes, not ${bytes.length}`);
  return bytes;
}
