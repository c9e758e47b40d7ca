/*
 * Pins down the text that devices and machines sign, the six-digit comparison code and the check
 * of issued keys. One identity, built from a fixed seed, serves the signing tests, so its public
 * key is the same on each run. Two tests write the statement out by hand and use libsodium
 * directly for the other side, so a change in field order, separator or signature scheme shows
 * here even if signing and verifying changed together.
 */
import sodium from 'libsodium-wrappers';
import { expect, test } from 'vitest';
import { encodeBase64 } from '@/encryption/base64';
import { noteTime } from '@/utils/otherClocks';
import { loadIdentity } from './deviceIdentity';
import { comparisonCode, sas, signAuth, statement, verifyIssuedKey } from './trustStatements';

const seed = Uint8Array.from({ length: 32 }, (_, index) => index);
const identityRecord = JSON.stringify({ deviceId: 'phone', seed: encodeBase64(seed) });
/**
 * Whatever key is asked for, the stub store gives this one record, so the identity is loaded and
 * not newly made.
 */
const identity = loadIdentity({ getString: () => identityRecord, set: () => {}, delete: () => {} });

test.each([
  ['0000002a', '000042'],
  ['ffffffff', '967295'],
])('a digest that begins with %s gives the code %s', (start, code) => {
  // Only the first four bytes count, read big-endian: 0xffffffff is 4294967295, whose last six
  // digits are 967295, while 0x2a is 42 and needs the zeros in front.
  expect(comparisonCode(Buffer.from(start.padEnd(64, '0'), 'hex'))).toBe(code);
});

// The limit is in UTF-8 bytes: 256 times "é" is 512 bytes, though only 256 characters.
test.each([
  ['a field of 512 bytes', 'é'.repeat(256), true],
  ['one byte more', `${'é'.repeat(256)}a`, false],
  ['no text', '', false],
  ['a tab', 'a\tb', false],
  ['a line feed', 'a\nb', false],
  ['a C1 control character', 'a\u0085b', false],
])('%s can be signed: %s', (_case, field, isSound) => {
  if (isSound) expect(statement('sas', [field]).length).toBeGreaterThan(512);
  else expect(() => statement('sas', ['before', field])).toThrow('invalid signed field');
});

test('what is signed and hashed stays the same from release to release', async () => {
  await sodium.ready;
  expect(identity.publicKey).toBe('A6EHv/POEL4dcN0Y50vAmWfk1jCbpQ1fHdyGZBJVMbg=');
  expect(sas('aG9zdA==', identity.publicKey, 'aa', 'bb')).toMatch(/^\d{6}$/);

  const pin = { machineId: 'desk', accountId: 'me', hostPublicKey: '' };
  const auth = signAuth(identity, pin, 'secure-input-begin', ['agent-secrets', 'set'], 1700000000000);
  // The nonce is random, so it is taken from the result; the rest is spelled out in the order in
  // which it must be signed.
  const text = `norvo.device-trust.v1\nsecure-input-begin\ndesk\nme\nphone\n1700000000000\n${auth.nonce}\nagent-secrets\nset`;
  const { publicKey } = sodium.crypto_sign_seed_keypair(seed);
  const signature = Buffer.from(auth.signature, 'base64');
  expect(sodium.crypto_sign_verify_detached(signature, text, publicKey)).toBe(true);
});

test('a signature bears the time of the machine, which may refuse any other', () => {
  const pin = { machineId: 'behind', accountId: 'me', hostPublicKey: '' };
  const theirs = Date.now() - 3_600_000;
  noteTime('behind', theirs);
  const { ts } = signAuth(identity, pin, 'secure-input-begin', ['agent-secrets', 'set']);
  // A precision of -4 allows a difference of up to 5 seconds, far less than the hour between the
  // two clocks.
  expect(ts).toBeCloseTo(theirs, -4);
  // The machine reads it as a whole number.
  expect(ts % 1).toBe(0);
});

test('an issued key counts only with the signature of the pinned machine, for this plugin and action', async () => {
  await sodium.ready;
  const host = sodium.crypto_sign_keypair();
  const pin = { machineId: 'desk', accountId: 'me', hostPublicKey: encodeBase64(host.publicKey) };
  const text = 'norvo.device-trust.v1\nsecure-input-key\nc1\nkey\nagent-secrets\nunlock';
  const hostSignature = encodeBase64(sodium.crypto_sign_detached(text, host.privateKey));
  const issued = { challengeId: 'c1', publicKey: 'key', hostSignature };
  expect(verifyIssuedKey(pin, issued, 'agent-secrets', 'unlock')).toBe(true);
  // From here on each case changes one thing: the action, the key, then a signature that is
  // malformed or absent. All must give false and not throw.
  expect(verifyIssuedKey(pin, issued, 'agent-secrets', 'set')).toBe(false);
  expect(verifyIssuedKey(pin, { ...issued, publicKey: 'other' }, 'agent-secrets', 'unlock')).toBe(false);
  expect(verifyIssuedKey(pin, { ...issued, hostSignature: '?' }, 'agent-secrets', 'unlock')).toBe(false);
  expect(verifyIssuedKey(pin, { ...issued, hostSignature: undefined }, 'agent-secrets', 'unlock')).toBe(
    false,
  );
});
