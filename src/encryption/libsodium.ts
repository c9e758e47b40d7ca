/** Public-key boxes in the format of libsodium. */
import { ed25519, x25519 } from '@noble/curves/ed25519.js';

/** The public half of the box key pair that belongs to a seed of 32 bytes. */
export function getPublicKeyForBox(seed: Uint8Array): Uint8Array {
  // Both kinds of key take the first half of the seed's SHA-512 digest for their secret.
  return x25519.getPublicKey(ed25519.utils.toMontgomerySecret(seed));
}
