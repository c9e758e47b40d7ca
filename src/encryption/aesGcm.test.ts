/*
 * Checks the AES-GCM functions against Node's own cipher in both directions: Node opens what they
 * sealed, then they open what Node sealed. One random key, made when the module loads, serves the
 * tests in its Base64 form. The remaining cases cover trimming, the empty text, and input that
 * must be rejected.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { expect, test } from 'vitest';
import { decryptAESGCM, decryptAESGCMString, encryptAESGCM, encryptAESGCMString } from './aesGcm';

const key = randomBytes(32);
const keyText = key.toString('base64');

test('messages are those of the platform: a nonce, the encrypted text, a tag', async () => {
  const sealed = Buffer.from(await encryptAESGCMString('Grüße', keyText), 'base64');
  // The 7 UTF-8 bytes of this text give a message of 35: nonce 0 to 11, body 12 to 18, tag in the
  // last 16.
  const decipher = createDecipheriv('aes-256-gcm', key, sealed.subarray(0, 12));
  decipher.setAuthTag(sealed.subarray(-16));
  // `final` adds no text, but it throws if the tag does not match.
  expect(decipher.update(sealed.subarray(12, -16)).toString() + decipher.final()).toBe('Grüße');

  const nonce = randomBytes(12);
  const cipher = createCipheriv('aes-256-gcm', key, nonce);
  const body = Buffer.concat([cipher.update('Grüße'), cipher.final()]);
  const message = Buffer.concat([nonce, body, cipher.getAuthTag()]).toString('base64');
  expect(await decryptAESGCMString(message, keyText)).toBe('Grüße');
});

test('white space around a text is lost, an empty text is null, and bytes that are no text are refused', async () => {
  expect(await decryptAESGCMString(await encryptAESGCMString(' a b\n', keyText), keyText)).toBe('a b');
  expect(await decryptAESGCM(await encryptAESGCM(new Uint8Array(), keyText), keyText)).toBeNull();
  await expect(encryptAESGCM(Uint8Array.of(0xff), keyText)).rejects.toThrow();
});

test('another key, a changed message and a short key fail', async () => {
  const sealed = await encryptAESGCM(new TextEncoder().encode('text'), keyText);
  await expect(decryptAESGCM(sealed, randomBytes(32).toString('base64'))).rejects.toThrow();
  // Byte 12 is the first after the nonce, so this flips one bit of the encrypted text.
  sealed[12] = (sealed[12] ?? 0) ^ 1;
  await expect(decryptAESGCM(sealed, keyText)).rejects.toThrow();
  // AES itself accepts 16 bytes, as AES-128, so the length has to be refused explicitly.
  await expect(encryptAESGCMString('text', randomBytes(16).toString('base64'))).rejects.toThrow('32 bytes');
});
