/*
 * Registers two round trips through AES-GCM with the in-app runner, one for text and one for
 * bytes. Each case makes its own random key, encrypts, checks the type of the result and expects
 * decryption to return the input. Nothing is encrypted until the runner runs the cases.
 */
import { decryptAESGCM, decryptAESGCMString, encryptAESGCM, encryptAESGCMString } from '@/encryption/aesGcm';
import { encodeBase64 } from '@/encryption/base64';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { describe, expect, it } from './testRunner';

const GREETING = 'Hello, World!';

describe('AES Tests', () => {
  it('should encrypt and decrypt a string', async () => {
    const [key, plaintext] = [freshKey(), JSON.stringify(GREETING)];
    const encrypted = await encryptAESGCMString(plaintext, key);
    expect(typeof encrypted).toBe('string');
    expect(await decryptAESGCMString(encrypted, key)).toEqual(plaintext);
  });

  it('should encrypt and decrypt a byte array', async () => {
    const [key, plaintext] = [freshKey(), new TextEncoder().encode(GREETING)];
    const encrypted = await encryptAESGCM(plaintext, key);
    expect(encrypted instanceof Uint8Array).toBe(true);
    const decrypted = await decryptAESGCM(encrypted, key);
    expect(decrypted instanceof Uint8Array).toBe(true);
    expect(decrypted).toEqual(plaintext);
  });
});

/**
 * The encryption functions take the key as Base64 text; 32 bytes are the length of an AES-256 key.
 */
function freshKey(): string {
  return encodeBase64(secureRandomBytes(32));
}
