import { secureRandomBytes } from '@/encryption/randomBytes';

/** 32 characters of 4 random bits each fill the longest key that the encrypted stores take. */
export function createKeyText(): string {
  return Array.from(secureRandomBytes(16), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
