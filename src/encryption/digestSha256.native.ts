import { CryptoDigestAlgorithm, digest } from 'expo-crypto';

export async function digestSha256(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  return new Uint8Array(await digest(CryptoDigestAlgorithm.SHA256, bytes));
}
