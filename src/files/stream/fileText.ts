/**
 * Decodes a text file of unknown encoding: UTF-8, UTF-16 with a byte order mark, or one of older files, GB18030 for
 * Chinese and Windows-1252 (which includes Latin-1) for Western languages.
 */
import { olderText } from './olderText';
import { textOfUnits } from './textOfUnits';

const CONTROL_BYTES_MAX_SHARE = 0.1;
const UNREADABLE_CHARACTERS_MAX_SHARE = 0.02;
const WESTERN_HIGH_BYTES_MAX_SHARE = 1 / 3;
const LINE_CONTROLS = new Set([9, 10, 13]);

/** Null for a file that holds no text. */
export async function fileText(bytes: Uint8Array<ArrayBuffer>): Promise<string | null> {
  const marked = utf16Text(bytes);
  if (marked !== null) return marked;
  const text = new TextDecoder().decode(bytes);
  const likely = isMostlyUtf8(bytes, text)
    ? text
    : ((await chineseText(bytes)) ?? (await westernText(bytes)) ?? text);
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
  const units = Uint16Array.from({ length: bytes.length / 2 - 1 }, (_, index) =>
    view.getUint16(2 * index + 2, isLittleEndian),
  );
  const text = textOfUnits(units);
  return text.includes('\0') ? null : text;
}

/** A few characters may be broken, as at the end of a file that was cut. */
function isMostlyUtf8(bytes: Uint8Array, text: string): boolean {
  const unreadable = unreadableIn(text);
  const foreign = text.length - (bytes.length - countOf(bytes, isHigh));
  return unreadable === 0 || 2 * unreadable <= foreign;
}

async function chineseText(bytes: Uint8Array<ArrayBuffer>): Promise<string | null> {
  const text = await olderText(bytes, 'gb18030');
  if (text === null) return null;
  // Both bytes of nearly all Chinese characters are high. In a Western text, a letter follows each of them.
  const characters = bytes.length - text.length;
  return countOf(bytes, isHigh) > 1.8 * characters ? text : null;
}

/** Every file is valid in this encoding. It only counts as text if it has no control characters and few high bytes. */
async function westernText(bytes: Uint8Array<ArrayBuffer>): Promise<string | null> {
  const isWestern = countOf(bytes, isHigh) <= bytes.length * WESTERN_HIGH_BYTES_MAX_SHARE;
  return isWestern && !bytes.some(isControl) ? olderText(bytes, 'windows-1252') : null;
}

function isHigh(byte: number): boolean {
  return byte > 127;
}

function isControl(byte: number): boolean {
  return byte < 32 && !LINE_CONTROLS.has(byte);
}

function unreadableIn(text: string): number {
  return text.split('\ufffd').length - 1;
}

function countOf(bytes: Uint8Array, isCounted: (byte: number) => boolean): number {
  return bytes.reduce((count, byte) => count + Number(isCounted(byte)), 0);
}
