/**
 * Decodes a text file of unknown encoding: UTF-8, UTF-16 with a byte order mark, or one of older files, GB18030 for
 * Chinese and Windows-1252 (which includes Latin-1) for Western languages.
 */
import { pause } from '@/utils/pause';

const CONTROL_BYTES_MAX_SHARE = 0.1;
const UNREADABLE_CHARACTERS_MAX_SHARE = 0.02;
const WESTERN_HIGH_BYTES_MAX_SHARE = 1 / 3;
const LINE_CONTROLS = new Set([9, 10, 13]);
const ONE_TASK_MAX_BYTES = 524_288;
/** Every JavaScript engine accepts this many arguments in a call. */
const UNITS_PER_CALL = 4096;
/** The bytes from 80 to 9F in Windows-1252. All others are the same as in Unicode. */
const WINDOWS_1252 = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ';

/** Null for a file that holds no text. */
export async function fileText(bytes: Uint8Array<ArrayBuffer>): Promise<string | null> {
  const text = decodedText(bytes);
  // Reading and drawing a large file in one task would block the screen.
  if (bytes.length > ONE_TASK_MAX_BYTES) await pause(0);
  return text;
}

function decodedText(bytes: Uint8Array<ArrayBuffer>): string | null {
  const marked = utf16Text(bytes);
  if (marked !== null) return marked;
  const text = new TextDecoder().decode(bytes);
  const likely = isMostlyUtf8(bytes, text) ? text : (chineseText(bytes) ?? westernText(bytes) ?? text);
  return looksBinary(bytes, likely) ? null : likely;
}

export function looksBinary(bytes: Uint8Array, text: string): boolean {
  if (bytes.length === 0) return false;
  if (bytes.includes(0)) return true;
  return (
    countOf(bytes, isControl) > bytes.length * CONTROL_BYTES_MAX_SHARE ||
    unreadableIn(text) > text.length * UNREADABLE_CHARACTERS_MAX_SHARE
  );
}

/** Decoded by hand, since the decoders of phones only know UTF-8. */
function utf16Text(bytes: Uint8Array<ArrayBuffer>): string | null {
  const isLittleEndian = bytes[0] === 0xff && bytes[1] === 0xfe;
  const isBigEndian = bytes[0] === 0xfe && bytes[1] === 0xff;
  if (bytes.length % 2 !== 0 || !(isLittleEndian || isBigEndian)) return null;
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  const units = new Uint16Array(bytes.length / 2 - 1);
  for (let index = 0; index < units.length; index++) {
    units[index] = view.getUint16(2 * index + 2, isLittleEndian);
  }
  const text = textOfUnits(units);
  return text.includes('\0') ? null : text;
}

/** A few characters may be broken, as at the end of a file that was cut. */
function isMostlyUtf8(bytes: Uint8Array, text: string): boolean {
  const unreadable = unreadableIn(text);
  if (unreadable === 0) return true;
  const foreign = text.length - (bytes.length - countOf(bytes, isHigh));
  return 2 * unreadable <= foreign;
}

/** Phones can't decode it, and show such a file like one that holds no text. */
function chineseText(bytes: Uint8Array<ArrayBuffer>): string | null {
  let text: string;
  try {
    text = new TextDecoder('gb18030', { fatal: true }).decode(bytes);
  } catch {
    return null;
  }
  // Both bytes of nearly all Chinese characters are high. In a Western text, a letter follows each of them.
  const characters = bytes.length - text.length;
  return countOf(bytes, isHigh) > 1.8 * characters ? text : null;
}

/** Every file is valid in this encoding. It only counts as text if it has no control characters and few high bytes. */
function westernText(bytes: Uint8Array<ArrayBuffer>): string | null {
  const isWestern = countOf(bytes, isHigh) <= bytes.length * WESTERN_HIGH_BYTES_MAX_SHARE;
  if (!isWestern || countOf(bytes, isControl) > 0) return null;
  return textOfUnits(Uint16Array.from(bytes, (byte) => WINDOWS_1252.charCodeAt(byte - 0x80) || byte));
}

function textOfUnits(units: Uint16Array): string {
  let text = '';
  for (let start = 0; start < units.length; start += UNITS_PER_CALL) {
    text += String.fromCharCode(...units.subarray(start, start + UNITS_PER_CALL));
  }
  return text;
}

function isHigh(byte: number): boolean {
  return byte > 127;
}

function isControl(byte: number): boolean {
  return byte < 32 && !LINE_CONTROLS.has(byte);
}

function unreadableIn(text: string): number {
  let count = 0;
  for (let at = text.indexOf('\ufffd'); at >= 0; at = text.indexOf('\ufffd', at + 1)) count++;
  return count;
}

/** Asks once for each value: a call for each byte of a large file would block the screen. */
function countOf(bytes: Uint8Array, isCounted: (byte: number) => boolean): number {
  const counted = Uint8Array.from({ length: 256 }, (_, byte) => Number(isCounted(byte)));
  let count = 0;
  for (let at = 0; at < bytes.length; at++) count += counted[bytes[at] ?? 0] ?? 0;
  return count;
}
