import { ed25519 } from '@noble/curves/ed25519.js';

/** Checks a detached signature by the strict rules of RFC 8032. A key or signature of the wrong form is a false one. */
export function verifyEd25519(message: Uint8Array, signature: Uint8Array, publicKey: Uint8Array): boolean {
  try {
    return ed25519.verify(signature, message, publicKey, { zip215: false });
  } catch {
    return false;
  }
}
