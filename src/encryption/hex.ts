/** Hexadecimal text: plain, or with colons between the bytes as in the address of a network card. */
export type HexFormat = 'normal' | 'mac';

/** In lower case, as digests and ids are written. */
export function bytesToHex(bytes: Uint8Array): string {
  return Array.from(bytes, hexOf).join('');
}

/** In upper case. */
export function encodeHex(bytes: Uint8Array, format: HexFormat = 'normal'): string {
  const digits = Array.from(bytes, (byte) => hexOf(byte).toUpperCase());
  return digits.join(format === 'mac' ? ':' : '');
}

/** Takes letters of either case, and fails on anything but whole bytes. */
export function decodeHex(text: string, format: HexFormat = 'normal'): Uint8Array {
  const digits = format === 'mac' ? text.replaceAll(':', '') : text;
  if (!/^([\da-f]{2})*$/i.test(digits)) throw new Error('Invalid hexadecimal text');
  return Uint8Array.from({ length: digits.length / 2 }, (_, at) =>
    Number.parseInt(digits.slice(2 * at, 2 * at + 2), 16),
  );
}

function hexOf(byte: number): string {
  return byte.toString(16).padStart(2, '0');
}
