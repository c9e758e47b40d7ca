/** Base64 between bytes and text. "base64url" is written without padding; both forms are read with or without it. */
export type Base64Variant = 'base64' | 'base64url';

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
/**
 * Real values end at 63, so this can never be mistaken for one.
 */
const INVALID = 255;
const PADDING = '='.charCodeAt(0);

/**
 * Built while the module loads, so `LETTERS` and `INVALID` must be defined above this line.
 */
const ALPHABETS = { base64: createAlphabet('+/'), base64url: createAlphabet('-_') };

export function encodeBase64(bytes: Uint8Array, variant: Base64Variant = 'base64'): string {
  const { codes } = ALPHABETS[variant];
  const text = new Uint8Array(Math.ceil(bytes.length / 3) * 4);
  for (let from = 0, to = 0; from < bytes.length; from += 3, to += 4) {
    // Bytes past the end count as zero; the characters they cause are cut off or overwritten
    // below.
    const group = ((bytes[from] ?? 0) << 16) | ((bytes[from + 1] ?? 0) << 8) | (bytes[from + 2] ?? 0);
    text[to] = codes[group >> 18] ?? 0;
    text[to + 1] = codes[(group >> 12) & 63] ?? 0;
    text[to + 2] = codes[(group >> 6) & 63] ?? 0;
    text[to + 3] = codes[group & 63] ?? 0;
  }
  // The characters that carry data: 4 bytes need 6 of the 8 written, and the last 2 become padding
  // or are dropped.
  const length = Math.ceil((bytes.length * 4) / 3);
  return new TextDecoder().decode(
    variant === 'base64' ? text.fill(PADDING, length) : text.subarray(0, length),
  );
}

/** Fails on any character outside the alphabet, white space included. */
export function decodeBase64(text: string, variant: Base64Variant = 'base64'): Uint8Array<ArrayBuffer> {
  const { values } = ALPHABETS[variant];
  const length = text.length - (text.endsWith('==') ? 2 : text.endsWith('=') ? 1 : 0);
  // A single left-over character has only 6 bits, too few for a byte. Padding, where present, must
  // fill the text to a multiple of four.
  if (length % 4 === 1 || (length < text.length && text.length % 4 !== 0)) {
    throw new Error('Invalid Base64 length');
  }
  const bytes = new Uint8Array(Math.floor((length * 3) / 4));
  for (let from = 0, to = 0, group = 0; from < length; from++) {
    // Character codes from 128 up lie outside the table and read as undefined.
    const value = values[text.charCodeAt(from)] ?? INVALID;
    if (value === INVALID) throw new Error('Invalid Base64 character');
    group = (group << 6) | value;
    const place = from % 4;
    // The first character of four completes no byte. The next ones shift by 4, 2 and 0, and the
    // array keeps the low 8 bits: "TW" is 19 and 22, so 1238 >> 4 gives 77.
    if (place > 0) bytes[to++] = group >> (6 - 2 * place);
  }
  return bytes;
}

function createAlphabet(lastTwo: string) {
  const codes = Uint8Array.from(LETTERS + lastTwo, (character) => character.charCodeAt(0));
  const values = new Uint8Array(128).fill(INVALID);
  codes.forEach((code, value) => {
    values[code] = value;
  });
  return { codes, values };
}
