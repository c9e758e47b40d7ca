/** Decodes GB18030, the encoding of older Chinese texts, which includes GBK and GB2312. */
import { COMMON_HANZI, FURTHER_SYMBOLS, LAST_HANZI, SYMBOLS } from './gb18030Characters';
import { textOfUnits } from './textOfUnits';

const EURO = 0x20ac;
const WIDE_SPACE = 0x3000;
const NO_CHARACTER = '.'.charCodeAt(0);
/** Codes of four bytes are numbered: first those of Unicode's first 65,536 characters, from the second number on the others. */
const FIRST_PLANE_CODES = 39_420;
const OTHER_PLANES_FROM = 189_000;
/** The first and the last of the characters that got a code of two bytes later, and have kept the one of four. */
const LATER_PAIRS = [
  [0x1e3f, 0x1e3f],
  [0x9fb4, 0x9fbb],
  [0xfe10, 0xfe19],
] as const;

let pairs: Uint16Array | null = null;
let fours: { beforePrivate: number[]; afterPrivate: number[] } | null = null;

/** Null when the bytes are no such text. */
export function decodeGb18030(bytes: Uint8Array): string | null {
  pairs ??= createPairs();
  const units = new Uint16Array(bytes.length);
  let length = 0;
  for (let at = 0; at < bytes.length; ) {
    const first = bytes[at] ?? 0;
    const second = bytes[at + 1] ?? 0;
    if (first <= 0x80) {
      units[length++] = first === 0x80 ? EURO : first;
      at += 1;
    } else if (isDigit(second)) {
      const character = characterOfFour(first, second, bytes[at + 2] ?? 0, bytes[at + 3] ?? 0);
      if (!character) return null;
      const text = String.fromCodePoint(character);
      for (let unit = 0; unit < text.length; unit++) units[length++] = text.charCodeAt(unit);
      at += 4;
    } else {
      const unit = pairs[pair(first, second)];
      if (!unit) return null;
      units[length++] = unit;
      at += 2;
    }
  }
  return textOfUnits(units.subarray(0, length));
}

function characterOfFour(first: number, second: number, third: number, fourth: number): number | undefined {
  if (first === 0xff || third < 0x81 || third === 0xff || !isDigit(fourth)) return undefined;
  const code = ((first - 0x81) * 10 + second - 0x30) * 1260 + (third - 0x81) * 10 + fourth - 0x30;
  if (code < FIRST_PLANE_CODES) {
    fours ??= createFours();
    const { beforePrivate, afterPrivate } = fours;
    return beforePrivate[code] ?? afterPrivate[code - FIRST_PLANE_CODES + afterPrivate.length];
  }
  const character = code - OTHER_PLANES_FROM + 0x10000;
  return character >= 0x10000 && character <= 0x10ffff ? character : undefined;
}

function createPairs(): Uint16Array {
  const table = new Uint16Array(0x10000);
  const fill = (firsts: [number, number], seconds: [number, number], characters: Iterator<number>) => {
    for (let first = firsts[0]; first <= firsts[1]; first++) {
      for (let second = seconds[0]; second <= seconds[1]; second++) {
        const character = second === 0x7f ? NO_CHARACTER : characters.next().value;
        if (character !== NO_CHARACTER) table[pair(first, second)] = character;
      }
    }
  };
  fill([0xa1, 0xa9], [0xa1, 0xfe], unitsOf(SYMBOLS));
  fill([0xa8, 0xa9], [0x40, 0xa0], unitsOf(FURTHER_SYMBOLS));
  fill([0xb0, 0xf7], [0xa1, 0xfe], unitsOf(COMMON_HANZI));
  const others = otherHanzi(new Set(unitsOf(COMMON_HANZI)));
  fill([0x81, 0xa0], [0x40, 0xfe], others);
  fill([0xaa, 0xfe], [0x40, 0xa0], others);
  table[pair(0xa3, 0xa0)] = WIDE_SPACE;
  return table;
}

/** What has no code of two bytes has one of four, in the order of Unicode. No text has private characters. */
function createFours() {
  const inPairs = new Set(pairs);
  const hasFour = (character: number) =>
    !inPairs.has(character) || LATER_PAIRS.some(([first, last]) => character >= first && character <= last);
  const range = (from: number, to: number) => Array.from({ length: to - from }, (_, at) => from + at);
  return {
    beforePrivate: range(0x80, 0xd800).filter(hasFour),
    afterPrivate: range(0xf900, 0x10000).filter(hasFour),
  };
}

function* unitsOf(rows: readonly string[]): Generator<number> {
  for (const row of rows) for (let at = 0; at < row.length; at++) yield row.charCodeAt(at);
}

function* otherHanzi(common: ReadonlySet<number>): Generator<number> {
  for (let character = 0x4e00; character <= 0x9fa5; character++) if (!common.has(character)) yield character;
  yield* unitsOf([LAST_HANZI]);
}

function pair(first: number, second: number): number {
  return (first << 8) | second;
}

function isDigit(byte: number): boolean {
  return byte >= 0x30 && byte <= 0x39;
}
