/*
 * Tests the app's boxes against the libsodium-wrappers package, which opens what `encryptBox`
 * sealed and derives the expected public key from a seed. Random keys and messages are made anew
 * on each run, so the checks rest on the layout and on agreement, not on fixed bytes.
 */
import sodium from 'libsodium-wrappers';
import { beforeAll, expect, test } from 'vitest';
import { encryptBox, getPublicKeyForBox } from './libsodium';

// The package's functions can be called only after this promise resolves.
beforeAll(() => sodium.ready);

test.each([0, 1, 51, 64, 10_000])('libsodium opens a box of %i bytes', (length) => {
  const { publicKey, privateKey } = sodium.crypto_box_keypair();
  const message = sodium.randombytes_buf(length);
  const box = encryptBox(message, publicKey);
  // 32 bytes of sender key, 24 of nonce and a tag of 16 make 72.
  expect(box).toHaveLength(72 + length);
  const [sender, nonce, sealed] = [box.subarray(0, 32), box.subarray(32, 56), box.subarray(56)];
  expect(sodium.crypto_box_open_easy(sealed, nonce, sender, privateKey)).toEqual(message);
  // The tag comes first in `sealed`, so there is a byte to change even when the message is empty.
  sealed[0] = (sealed[0] ?? 0) ^ 1;
  expect(() => sodium.crypto_box_open_easy(sealed, nonce, sender, privateKey)).toThrow();
});

test('each box has a key and a nonce of its own', () => {
  const { publicKey } = sodium.crypto_box_keypair();
  const [one, other] = [encryptBox(publicKey, publicKey), encryptBox(publicKey, publicKey)];
  expect(one.subarray(0, 32)).not.toEqual(other.subarray(0, 32));
  expect(one.subarray(32, 56)).not.toEqual(other.subarray(32, 56));
});

test.each([
  ['too short', new Uint8Array(31).fill(9)],
  ['too long', new Uint8Array(33).fill(9)],
  ['a point that gives every sender the same key', new Uint8Array(32)],
])('nothing is sealed to a key that is %s', (_name, publicKey) => {
  expect(() => encryptBox(new Uint8Array(1), publicKey)).toThrow();
});

test('the key of a seed is the one that libsodium derives from it', () => {
  const seed = sodium.randombytes_buf(32);
  expect(getPublicKeyForBox(seed)).toEqual(sodium.crypto_box_seed_keypair(seed).publicKey);
});
