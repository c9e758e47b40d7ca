/*
 * Runs `verifyEd25519` on published signatures. Each must hold for its own message and key, and
 * fail once the message or the signature is altered.
 */
import { expect, test } from 'vitest';
import { verifyEd25519 } from './signatures';

const bytes = (hex: string) => Uint8Array.from(Buffer.from(hex, 'hex'));

// Each row holds message, public key and signature, in hexadecimal.
test.each([
  [
    '',
    'd75a980182b10ab7d54bfed3c964073a0ee172f3daa62325af021a68f707511a',
    'e5564300c360ac729086e2cc806e828a84877f1eb8e5d974d873e065224901555fb8821590a33bacc61e39701cf9b46bd25bf5f0595bbe24655141438e7a100b',
  ],
  [
    '72',
    '3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c',
    '92a009a9f0d4cab8720e820b5f642540a2b27b5416503f8fb3762223ebdb69da085ac1e43e15996e458f3613d0f11d8c387b2eaeb4302aeeb00d291612bb0c00',
  ],
])(
  'the signature of RFC 8032 for the message "%s" holds for that message alone',
  (message, key, signature) => {
    expect(verifyEd25519(bytes(message), bytes(signature), bytes(key))).toBe(true);
    expect(verifyEd25519(bytes(`${message}00`), bytes(signature), bytes(key))).toBe(false);
    // Two digits fewer leave 63 bytes; the malformed signature must give false, not an exception.
    expect(verifyEd25519(bytes(message), bytes(signature.slice(2)), bytes(key))).toBe(false);
  },
);
