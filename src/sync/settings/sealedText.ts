/**
 * Encrypts stored texts that can hold credentials. It works synchronously, because the settings are read
 * while the app's modules load, before anything could wait for a cipher.
 */
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { secureKey } from '@/platform/secureKey';

/** No JSON text begins like this, which distinguishes texts that were stored before there was encryption. */
const SEALED_PREFIX = 'sealed:1:';
const KEY_NAME = 'sealed-texts';
const NONCE_BYTES = 24;

export function sealText(text: string): string {
  const nonce = secureRandomBytes(NONCE_BYTES);
  const sealed = cipher(nonce).encrypt(new TextEncoder().encode(text));
  const bytes = new Uint8Array(NONCE_BYTES + sealed.length);
  bytes.set(nonce);
  bytes.set(sealed, NONCE_BYTES);
  return SEALED_PREFIX + encodeBase64(bytes);
}

/** Throws when the text was changed or sealed with another key. A text that was never sealed comes back as it is. */
export function openSealedText(stored: string): string {
  if (!stored.startsWith(SEALED_PREFIX)) return stored;
  const bytes = decodeBase64(stored.slice(SEALED_PREFIX.length));
  const opened = cipher(bytes.subarray(0, NONCE_BYTES)).decrypt(bytes.subarray(NONCE_BYTES));
  return new TextDecoder().decode(opened);
}

function cipher(nonce: Uint8Array) {
  return xchacha20poly1305(new TextEncoder().encode(secureKey(KEY_NAME)), nonce);
}
