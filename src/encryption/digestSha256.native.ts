import { CryptoDigestAlgorithm, digest } from 'expo-crypto';
import { sha256 } from './sha256';

const DIGEST_BYTES = 32;

export async function digestSha256(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  const result = await digest(CryptoDigestAlgorithm.SHA256, bytes).catch(() => null);
  // The app's own implementation is slower, but an upload must not fail because the native module does.
  return result?.byteLength === DIGEST_BYTES ? new Uint8Array(result) : sha256(bytes);
}
