/**
 * The texts that this tab has put into the addresses of the app's pages, such as a title. Anyone can write a link to such a
 * page, and what it says would seem to be the app's own words. So a text from an address only counts if it is one of these.
 */
import { sha256Hex } from '@/encryption/sha256';
import { readTabMemory, writeTabMemory } from '@/platform/tabMemory';

const KEY = 'norvo-address-texts';
/** Nobody goes back further. */
const MAX_TEXTS = 200;

/** As hashes, because some are long, and the next account in this tab must not find them. */
let hashes: readonly string[] | null = null;

const hashOf = (text: string) => sha256Hex(new TextEncoder().encode(text));

function ownHashes(): readonly string[] {
  hashes ??= readTabMemory(KEY)?.split(' ') ?? [];
  return hashes;
}

export function noteAddressText(text: string): string {
  const hash = hashOf(text);
  hashes = [hash, ...ownHashes().filter((other) => other !== hash)].slice(0, MAX_TEXTS);
  writeTabMemory(KEY, hashes.join(' '));
  return text;
}

/** Empty if somebody else wrote the text. */
export function ownAddressText(text: string | undefined): string {
  return text && ownHashes().includes(hashOf(text)) ? text : '';
}
