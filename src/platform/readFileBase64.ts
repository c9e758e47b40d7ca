/** Reads what an address of this device holds, such as a blob, in Base64. */
import { fetchRelayFileToBase64 } from '@/files/stream/relayFile';

export async function readFileBase64(uri: string, maxBytes: number, signal?: AbortSignal): Promise<string> {
  const read = await fetchRelayFileToBase64({ url: uri, maxBytes, signal });
  if (!read.ok) throw read.failure;
  return read.base64;
}
