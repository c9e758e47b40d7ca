import { bytesToHex } from '@/encryption/hex';
import { secureRandomBytes } from '@/encryption/randomBytes';

/** 32 characters of 4 random bits each fill the longest key that the encrypted stores take. */
export function createKeyText(): string {
  return bytesToHex(secureRandomBytes(16));
}
