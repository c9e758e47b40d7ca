/**
 * Synchronous SHA-256 (FIPS 180-4), for ids that are computed while rendering. The platform's digest is asynchronous.
 */
import { bytesToHex } from './hex';

const BLOCK_BYTES = 64;
const LENGTH_BYTES = 8;

/** The standard takes its constants from the fractions of the roots of the first 64 primes, 32 bits of each. */
const PRIMES = Array.from({ length: 312 }, (_, number) => number).filter(isPrime);
/**
 * Keeps the fraction and moves its first 32 bits before the point; the array drops the rest. The
 * root of 2, 1.41421356, gives 0x6a09e667.
 */
const fractions = (root: (value: number) => number) =>
  Uint32Array.from(PRIMES, (prime) => (root(prime) % 1) * 2 ** 32);
const INITIAL_HASH = fractions(Math.sqrt).subarray(0, 8);
const ROUND_CONSTANTS = fractions(Math.cbrt);

/**
 * Trial division up to the square root; 0 and 1 pass the loop and are refused by the return.
 */
function isPrime(number: number): boolean {
  for (let divisor = 2; divisor * divisor <= number; divisor++) if (number % divisor === 0) return false;
  return number > 1;
}

export function sha256(bytes: Uint8Array): Uint8Array {
  // Padding takes at least 9 bytes, a marker and the length: 55 bytes still fit one block, 56 need
  // two.
  const blocks = Math.ceil((bytes.length + 1 + LENGTH_BYTES) / BLOCK_BYTES);
  const padded = new Uint8Array(blocks * BLOCK_BYTES);
  padded.set(bytes);
  padded[bytes.length] = 0x80;
  const view = new DataView(padded.buffer);
  // The length counts bits and is stored with the highest byte first, which is the default of
  // `DataView`.
  view.setBigUint64(padded.length - LENGTH_BYTES, BigInt(bytes.length) * 8n);

  // A copy, because `addBlock` changes the hash in place and the next call must start from the
  // same constants.
  const hash = Uint32Array.from(INITIAL_HASH);
  // One array serves all blocks: each block overwrites the first 16 words, and `addBlock`
  // recomputes the rest.
  const words = new Uint32Array(ROUND_CONSTANTS.length);
  for (let start = 0; start < padded.length; start += BLOCK_BYTES) {
    for (let at = 0; at < 16; at++) words[at] = view.getUint32(start + at * 4);
    addBlock(hash, words);
  }

  const digest = new DataView(new ArrayBuffer(32));
  for (const [at, word] of hash.entries()) digest.setUint32(at * 4, word);
  return new Uint8Array(digest.buffer);
}

/** The first 16 words hold the block; the others are worked out from them. */
function addBlock(hash: Uint32Array, words: Uint32Array): void {
  const word = (at: number) => words[at] ?? 0;
  for (let at = 16; at < words.length; at++) {
    const early = word(at - 15);
    const late = word(at - 2);
    const mixedEarly = turn(early, 7) ^ turn(early, 18) ^ (early >>> 3);
    const mixedLate = turn(late, 17) ^ turn(late, 19) ^ (late >>> 10);
    // Storing into the array reduces the sum modulo 2^32, also when a mixed term is negative.
    words[at] = word(at - 16) + mixedEarly + word(at - 7) + mixedLate;
  }
  let [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0, g = 0, h = 0] = hash;
  for (let at = 0; at < words.length; at++) {
    const choice = (e & f) ^ (~e & g);
    const majority = (a & b) ^ (a & c) ^ (b & c);
    const first =
      h + (turn(e, 6) ^ turn(e, 11) ^ turn(e, 25)) + choice + (ROUND_CONSTANTS[at] ?? 0) + word(at);
    const second = (turn(a, 2) ^ turn(a, 13) ^ turn(a, 22)) + majority;
    h = g;
    g = f;
    f = e;
    // Cutting to 32 bits in each round keeps the sums small enough to be exact; left to grow, they
    // would lose their low bits.
    e = (d + first) | 0;
    d = c;
    c = b;
    b = a;
    a = (first + second) | 0;
  }
  // The block's result is added to the hash it started from, and the next block continues from
  // there.
  [a, b, c, d, e, f, g, h].forEach((value, at) => {
    hash[at] = (hash[at] ?? 0) + value;
  });
}

/**
 * Rotates to the right: bits that fall off the low end return at the top, so `turn(1, 7)` is 1 <<
 * 25. The result may be negative, which the callers' 32-bit arithmetic allows.
 */
function turn(word: number, bits: number): number {
  return (word >>> bits) | (word << (32 - bits));
}

export function sha256Hex(bytes: Uint8Array): string {
  return bytesToHex(sha256(bytes));
}
