/** The decoders of phones only know UTF-8. */
import type { OlderEncoding } from './olderText';
import { textOfUnits } from './textOfUnits';

export type { OlderEncoding };

/** The bytes from 80 to 9F. All others are the same as in Unicode. */
const WINDOWS_1252 = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ';

export async function olderText(bytes: Uint8Array, encoding: OlderEncoding): Promise<string | null> {
  if (encoding === 'gb18030') return (await import('./gb18030')).decodeGb18030(bytes);
  return textOfUnits(Uint16Array.from(bytes, (byte) => WINDOWS_1252.charCodeAt(byte - 0x80) || byte));
}
