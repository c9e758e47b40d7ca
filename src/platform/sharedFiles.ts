/**
 * The app's own copies of shared files, by their "file://" addresses. A browser can't open such an address: there the
 * copies live in memory, until the page closes.
 */
import { decodeBase64 } from '@/encryption/base64';
import { fileAddress } from './fileAddress';

export type SharedFile = { size: number; base64(): Promise<string> };

const copies = new Map<string, { base64: string; size: number; address: string }>();

/** Null when there is no file at the address. */
export async function openSharedFile(uri: string): Promise<SharedFile | null> {
  const copy = copies.get(uri);
  return copy ? { size: copy.size, base64: async () => copy.base64 } : null;
}

/** The address under which the file can be shown. */
export function sharedFileAddress(uri: string): string {
  return copies.get(uri)?.address ?? uri;
}

/** Stores a copy of a file, as a share extension does. Resolves to the copy's "file://" address. */
export async function keepSharedFile(name: string, base64: string): Promise<string> {
  const uri = `file:///shared/${copies.size}/${encodeURIComponent(name)}`;
  const blob = new Blob([decodeBase64(base64)]);
  copies.set(uri, { base64, size: blob.size, address: await fileAddress(blob) });
  return uri;
}
