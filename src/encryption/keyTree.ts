/**
 * A tree of keys that all come from one seed. A node's children depend on its chain code alone, so its key can be given
 * away without theirs.
 */
import { hmacSha512 } from '@/platform/cryptoPrimitives';

/** Both have 32 bytes. */
export type KeyTreeNode = { key: Uint8Array; chainCode: Uint8Array };

export async function deriveSecretKeyTreeRoot(seed: Uint8Array, usage: string): Promise<KeyTreeNode> {
  return splitNode(await hmacSha512(new TextEncoder().encode(`${usage} Master Seed`), seed));
}

export async function deriveSecretKeyTreeChild(chainCode: Uint8Array, label: string): Promise<KeyTreeNode> {
  return splitNode(await hmacSha512(chainCode, new TextEncoder().encode(`\0${label}`)));
}

/** The key at the end of a path of labels; of an empty path, the root's. */
export async function deriveKey(
  seed: Uint8Array,
  usage: string,
  path: readonly string[],
): Promise<Uint8Array> {
  let node = await deriveSecretKeyTreeRoot(seed, usage);
  for (const label of path) node = await deriveSecretKeyTreeChild(node.chainCode, label);
  return node.key;
}

function splitNode(digest: Uint8Array): KeyTreeNode {
  return { key: digest.slice(0, 32), chainCode: digest.slice(32) };
}
