import { bytesToHex } from '@/encryption/hex';
import { secureRandomBytes } from '@/encryption/randomBytes';

/** A version-4 UUID. `crypto.randomUUID` is missing on phones and on pages served over plain HTTP. */
export function randomUUID(): string {
  const bytes = secureRandomBytes(16);
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
