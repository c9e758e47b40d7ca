/** Public-key boxes in the format of libsodium. */
import { hsalsa, secretbox } from '@noble/ciphers/salsa.js';
import { ed25519, x25519 } from '@noble/curves/ed25519.js';
import { decodeBase64, encodeBase64 } from './base64';
import { secureRandomBytes } from './randomBytes';

const KEY_BYTES = 32;
const NONCE_BYTES = 24;

/** The constant with which Salsa20 begins each block of a cipher with long keys. */
const SIGMA = wordsOf(new TextEncoder().encode('expand 32-byte k'));

/** The public half of the box key pair that belongs to a seed of 32 bytes. */
export function getPublicKeyForBox(seed: Uint8Array): Uint8Array {
  // Both kinds of key take the first half of the seed's SHA-512 digest for their secret.
  return x25519.getPublicKey(ed25519.utils.toMontgomerySecret(seed));
}

/**
 * Seals a message so that only the recipient can open it. The box holds the public key of a pair that was made for it
 * alone, a random nonce, and the output of `crypto_box_easy`. Throws when the recipient's key is no X25519 public key.
 */
export function encryptBox(message: Uint8Array, recipientPublicKey: Uint8Array): Uint8Array {
  const secretKey = secureRandomBytes(KEY_BYTES);
  const nonce = secureRandomBytes(NONCE_BYTES);
  const sealed = secretbox(boxKey(secretKey, recipientPublicKey), nonce).seal(message);
  const box = new Uint8Array(KEY_BYTES + NONCE_BYTES + sealed.length);
  box.set(x25519.getPublicKey(secretKey));
  box.set(nonce, KEY_BYTES);
  box.set(sealed, KEY_BYTES + NONCE_BYTES);
  return box;
}

/** `encryptBox` for a text, with the key and the box in Base64. */
export function sealText(text: string, recipientPublicKey: string): string {
  return encodeBase64(encryptBox(new TextEncoder().encode(text), decodeBase64(recipientPublicKey)));
}

/** The shared key of both sides: libsodium hashes the result of X25519 with HSalsa20. */
function boxKey(secretKey: Uint8Array, publicKey: Uint8Array): Uint8Array {
  const key = new Uint32Array(KEY_BYTES / 4);
  hsalsa(SIGMA, wordsOf(x25519.getSharedSecret(secretKey, publicKey)), new Uint32Array(4), key);
  return new Uint8Array(key.buffer);
}

/** Every device that runs the app keeps the lowest byte of a word first, as the cipher does. */
function wordsOf(bytes: Uint8Array): Uint32Array {
  return new Uint32Array(Uint8Array.from(bytes).buffer);
}
