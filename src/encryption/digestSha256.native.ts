import { CryptoDigestAlgorithm, digest } from 'expo-crypto';
import { sha256 } from './sha256';

const DIGEST_BYTES = 32;

export async function digestSha256(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  const result = await digest(CryptoDigestAlgorithm.SHA256, bytes).catch(() => null);
  // The app's own code is slower, but no upload has to end because the native module fails.
  return result?.byteLength === DIGEST_BYTES ? new Uint8Array(result) : sha256(bytes);
}
