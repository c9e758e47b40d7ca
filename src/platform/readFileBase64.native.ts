/*
 * Reads an address as Base64 by its kind: local files from disk, Base64 data URIs from their own
 * text, the rest by a relay fetch.
 */
import { File } from 'expo-file-system';
import { fetchRelayFileToBase64 } from '@/files/stream/relayFile';

export async function readFileBase64(uri: string, maxBytes: number, signal?: AbortSignal): Promise<string> {
  if (uri.startsWith('file:')) {
    const file = new File(uri);
    // Checked before reading, so that an oversized file is never loaded.
    if ((file.size ?? 0) > maxBytes) throw new Error('The file is too large');
    return file.base64();
  }
  // `data:image/png;base64,AAAA` gives `AAAA`; a data URI without `;base64` doesn't match and is
  // fetched below.
  const [, data] = /^data:[^,]*;base64,(.*)$/s.exec(uri) ?? [];
  if (data !== undefined) return data;
  const read = await fetchRelayFileToBase64({ url: uri, maxBytes, signal });
  if (!read.ok) throw read.failure;
  return read.base64;
}
