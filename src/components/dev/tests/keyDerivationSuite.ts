/*
 * Registers cases that check the key tree against known values and against itself. The first ones
 * walk from the root through two children and compare the key and chain code of every node, and
 * then `deriveKey` must reach the same last key in one call. The others compare derived keys with
 * each other: equal for equal input, different for another path or usage. Every case loops over
 * the vectors, so an added vector is covered by all of them.
 */
import { encodeHex } from '@/encryption/hex';
import { deriveKey, deriveSecretKeyTreeChild, deriveSecretKeyTreeRoot } from '@/encryption/keyTree';
import { describe, expect, it } from './testRunner';

/** The expected values were calculated with the HMAC of Node.js. */
const KEY_TREE_VECTORS = [
  {
    seed: 'test seed',
    usage: 'test usage',
    path: ['child1', 'child2'],
    root: {
      key: 'E6E55652456F9FE47D6FF46CA3614E85B499F77E7B340FBBB1553307CEDC1E74',
      chainCode: '81ECFD529E8EF95DD5C06CFE169158CF02B7C09A33746C527B4BD4D740B9CC5A',
    },
    child: {
      key: 'D5EAE039FB9143E9433BB1ADC104C2FF5D7FA6751E680B4B1CBC7ADF1AF65BF3',
      chainCode: '8AA339189BAB38B51DD8770B1498682BCB03E42240E273041ACC7E3DF62FE868',
    },
    final: {
      key: '1011C097D2105D27362B987A631496BBF68B836124D1D072E9D1613C6028CF75',
      chainCode: 'BE98EF894B1C62B8253B480DD415B6EB707028362F2FCECF2CB3871DB8B007F1',
    },
  },
] as const;

describe('Key Derivation Tests', () => {
  it('deriveSecretKeyTreeRoot should produce correct root key and chain code', async () => {
    for (const { seed, usage, root } of KEY_TREE_VECTORS) {
      const node = await deriveSecretKeyTreeRoot(bytesOf(seed), usage);
      // `toBe` compares the text exactly, so the expected values must be in upper case, as
      // `encodeHex` writes them.
      expect(encodeHex(node.key)).toBe(root.key);
      expect(encodeHex(node.chainCode)).toBe(root.chainCode);
    }
  });

  it('deriveSecretKeyTreeChild should produce correct child key and chain code', async () => {
    for (const { seed, usage, path, child, final } of KEY_TREE_VECTORS) {
      let node = await deriveSecretKeyTreeRoot(bytesOf(seed), usage);
      // `child` belongs to the first name of the path and `final` to the second, so a vector needs
      // a path of exactly two names.
      for (const [index, expected] of [child, final].entries()) {
        // Each step starts from the chain code of the node before, so an error in the first child
        // also changes the second.
        node = await deriveSecretKeyTreeChild(node.chainCode, path[index] ?? '');
        expect(encodeHex(node.key)).toBe(expected.key);
        expect(encodeHex(node.chainCode)).toBe(expected.chainCode);
      }
    }
  });

  it('deriveKey should produce correct final key for given path', async () => {
    for (const { seed, usage, path, final } of KEY_TREE_VECTORS) {
      expect(encodeHex(await deriveKey(bytesOf(seed), usage, path))).toBe(final.key);
    }
  });

  it('deriveKey should be deterministic', async () => {
    for (const { seed, usage, path } of KEY_TREE_VECTORS) {
      const key = encodeHex(await deriveKey(bytesOf(seed), usage, path));
      expect(encodeHex(await deriveKey(bytesOf(seed), usage, path))).toEqual(key);
    }
  });

  it('deriveKey should produce different keys for different paths', async () => {
    for (const { seed, usage, path } of KEY_TREE_VECTORS) {
      const key = encodeHex(await deriveKey(bytesOf(seed), usage, path));
      // A longer path must not give the key of its own parent.
      expect(encodeHex(await deriveKey(bytesOf(seed), usage, [...path, 'child3']))).not.toEqual(key);
    }
  });

  it('deriveKey should produce different keys for different usages', async () => {
    for (const { seed, usage, path } of KEY_TREE_VECTORS) {
      const key = encodeHex(await deriveKey(bytesOf(seed), usage, path));
      expect(encodeHex(await deriveKey(bytesOf(seed), `${usage} 2`, path))).not.toEqual(key);
    }
  });
});

function bytesOf(text: string): Uint8Array {
  return new TextEncoder().encode(text);
}
