import { encodeBase64 } from '@/encryption/base64';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { asyncKeyValueStore } from '@/platform/asyncKeyValueStore';

const STORE_KEY = 'auth_apple_device_public_key_v1';
const SEED_BYTES = 32;

/** The public key by which the server knows this installation at a provider's sign-in. Its private key is not kept. */
export async function getOrCreateDeviceAuthPublicKey(): Promise<string> {
  const stored = await asyncKeyValueStore.getItem(STORE_KEY);
  if (stored) return stored;
  const { getPublicKeyForBox } = await import('@/encryption/libsodium');
  const created = encodeBase64(getPublicKeyForBox(secureRandomBytes(SEED_BYTES)));
  await asyncKeyValueStore.setItem(STORE_KEY, created);
  return created;
}
