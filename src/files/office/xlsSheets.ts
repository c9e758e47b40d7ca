/** Reads the sheets of a workbook in the binary form of before 2007. */
import { builtInFormat } from './cellFormat';
import { compoundStream } from './compoundFile';
import { type CellLook, type CellValue, SHEETS_MAX, type Sheet, SheetGrid } from './sheets';

/**
 * The first two bytes of a record hold one of these types; types without a case in a loop are
 * passed over.
 */
const RECORD = {
  formula: 0x06,
  end: 0x0a,
  dateMode: 0x22,
  password: 0x2f,
  font: 0x31,
  more: 0x3c,
  sheet: 0x85,
  manyNumbers: 0xbd,
  look: 0xe0,
  merged: 0xe5,
  strings: 0xfc,
  sharedText: 0xfd,
  number: 0x203,
  text: 0x204,
  truth: 0x205,
  formulaText: 0x207,
  shortNumber: 0x27e,
  format: 0x41e,
  start: 0x809,
} as const;

const VERSION_OF_1997 = 0x600;
/**
 * Fonts store a weight, so 700 counts as bold and 400 does not.
 */
const BOLD_WEIGHT = 600;
const ALIGNMENTS = new Map([
  [1, 'left'],
  [2, 'center'],
  [3, 'right'],
]);

/**
 * The data is a view into the stream and not a copy; readStrings relies on its offset to find the
 * records that follow.
 */
type BinaryRecord = { type: number; data: DataView };

/**
 * Works in two passes: the records at the start of the stream give the list of sheets and what
 * they share, then each sheet is read from its own offset. The grids wait until the loop is over,
 * because cells refer to texts and looks by index and both lists must be complete.
 */
export function xlsSheets(bytes: Uint8Array): Sheet[] {
  const stream = compoundStream(bytes, ['Workbook', 'Book']);
  if (!stream) throw new Error('Not a workbook');
  const listed: { name: string; at: number }[] = [];
  const formats = new Map<number, string>();
  const fonts: { isBold: boolean }[] = [];
  const looks: CellLook[] = [];
  let strings: readonly string[] = [];
  let since1904 = false;

  const records = readRecords(stream, 0);
  for (const { type, data } of records) {
    // The stream goes on after the part about the whole workbook, so without this stop the records
    // of the sheets would be taken for shared ones.
    if (type === RECORD.end) break;
    switch (type) {
      case RECORD.start:
        if (data.getUint16(0, true) !== VERSION_OF_1997) throw new Error('The workbook is too old');
        break;
      // The contents of the records after this one are encrypted, so reading cannot go on.
      case RECORD.password:
        throw new Error('The workbook has a password');
      case RECORD.dateMode:
        since1904 = data.getUint16(0, true) === 1;
        break;
      case RECORD.sheet:
        // Hidden sheets and those that only hold a chart are left out.
        if (data.getUint16(4, true) === 0) {
          // The offset counts from the start of the same stream. Byte 6 is the length of the name,
          // byte 7 its flags, and the letters start at byte 8.
          listed.push({ at: data.getUint32(0, true), name: readText(data, 7, data.getUint8(6)) });
        }
        break;
      case RECORD.format:
        formats.set(data.getUint16(0, true), readText(data, 4, data.getUint16(2, true)));
        break;
      case RECORD.font:
        // The fourth font gets index 3 and the filler below takes index 4, so the fifth font of
        // the file lands at 5, where the looks expect it.
        fonts.push({ isBold: data.getUint16(6, true) >= BOLD_WEIGHT });
        // The indexes of fonts skip the number 4.
        if (fonts.length === 4) fonts.push({ isBold: false });
        break;
      // Fonts and formats are looked up at once, so their records have to come before the looks.
      // Each look record must add exactly one entry, since cells name a look by its position.
      case RECORD.look: {
        const format = data.getUint16(2, true);
        // Only the low three bits tell the alignment: 0x22 & 7 is 2, which centers. Values outside
        // the map add no rule.
        const align = ALIGNMENTS.get(data.getUint8(6) & 7);
        const rules = [
          fonts[data.getUint16(0, true)]?.isBold && 'font-weight:600',
          align && `text-align:${align}`,
        ];
        looks.push({
          format: formats.get(format) ?? builtInFormat(format),
          css: rules.filter(Boolean).join(';'),
        });
        break;
      }
      case RECORD.strings:
        // The stream is passed along because the texts go on in later records, which readStrings
        // walks itself. This loop meets those records again and ignores them.
        strings = readStrings(stream, data);
    }
  }
  // The index counts listed sheets only. Those past the limit keep their name but get null for a
  // grid, and their records are not read.
  return listed.map(({ name, at }, index) => ({
    name,
    grid: index < SHEETS_MAX ? readGrid(readRecords(stream, at), { strings, looks, since1904 }) : null,
  }));
}

type Workbook = { strings: readonly string[]; looks: readonly CellLook[]; since1904: boolean };

function readGrid(records: Iterable<BinaryRecord>, { strings, looks, since1904 }: Workbook): SheetGrid {
  const grid = new SheetGrid(since1904);
  /** Fills the cell whose formula gives a text, which follows in a record of its own. */
  let awaiting: ((text: string) => boolean) | null = null;
  for (const { type, data } of records) {
    if (type === RECORD.end) break;
    // Records of every type pass here, and some are shorter than four bytes, where reading a
    // position would throw.
    const [row, column] = data.byteLength >= 4 ? [data.getUint16(0, true), data.getUint16(2, true)] : [0, 0];
    // The default look is read only when put is called, so records that are not cells never reach
    // that read. An index without a look gives undefined.
    const put = (value: CellValue, at = column, look = data.getUint16(4, true)) =>
      grid.put(row, at, value, looks[look]);
    let hasRoom = true;
    switch (type) {
      case RECORD.sharedText:
        hasRoom = put(strings[data.getUint32(6, true)] ?? '');
        break;
      case RECORD.text:
        hasRoom = put(readText(data, 8, data.getUint16(6, true)));
        break;
      case RECORD.number:
        hasRoom = put(data.getFloat64(6, true));
        break;
      case RECORD.shortNumber:
        hasRoom = put(shortNumber(data.getUint32(6, true)));
        break;
      case RECORD.manyNumbers:
        // An entry is a look in two bytes and a number in four, and two more bytes follow the last
        // entry. Three numbers make 24 bytes: entries start at 4, 10 and 16, and 22 fails the
        // test.
        for (let at = 4, next = column; at + 6 < data.byteLength; at += 6, next++) {
          hasRoom = put(shortNumber(data.getUint32(at + 2, true)), next, data.getUint16(at, true));
        }
        break;
      case RECORD.truth:
        // Byte 7 tells whether byte 6 is an error code or a truth value.
        hasRoom = put(data.getUint8(7) === 1 ? '#ERROR' : data.getUint8(6) === 1);
        break;
      case RECORD.formula: {
        // The result takes bytes 6 to 13. If the last two are 0xffff it would be no valid number
        // as a float, so byte 6 then gives the kind of result. Kinds other than 0, 1 and 2 put
        // nothing.
        const kind = data.getUint16(12, true) === 0xffff ? data.getUint8(6) : null;
        if (kind === null) hasRoom = put(data.getFloat64(6, true));
        else if (kind === 0) awaiting = (text) => put(text);
        else if (kind === 1) hasRoom = put(data.getUint8(8) === 1);
        else if (kind === 2) hasRoom = put('#ERROR');
        break;
      }
      case RECORD.formulaText:
        // This record has no position of its own. The waiting function still holds the row, column
        // and look of the formula's record, and is cleared after use so that a stray text changes
        // nothing.
        hasRoom = awaiting?.(readText(data, 2, data.getUint16(0, true))) ?? true;
        awaiting = null;
        break;
      case RECORD.merged:
        // The count in the first two bytes is skipped, as the length already bounds the loop.
        // Ranges are stored as top, bottom, left, right, an order that differs from the arguments
        // of merge.
        for (let at = 2; at + 8 <= data.byteLength; at += 8) {
          const [top = 0, bottom = 0, left = 0, right = 0] = [0, 2, 4, 6].map((part) =>
            data.getUint16(at + part, true),
          );
          grid.merge(top, left, bottom, right);
        }
    }
    // A break within the switch would leave only the switch, so the flag carries the stop out to
    // the loop.
    if (!hasRoom) break;
  }
  return grid;
}

/**
 * Yields records lazily, each with a header of type and length in two bytes each: a record at 0
 * with 16 bytes of data puts the next at 20. A record that runs past the end of the stream ends
 * the walk without an error.
 */
function* readRecords(stream: Uint8Array, start: number): Generator<BinaryRecord> {
  const view = new DataView(stream.buffer, stream.byteOffset, stream.byteLength);
  for (let at = start; at + 4 <= stream.length; ) {
    const length = view.getUint16(at + 2, true);
    if (at + 4 + length > stream.length) return;
    yield {
      type: view.getUint16(at, true),
      data: new DataView(stream.buffer, stream.byteOffset + at + 4, length),
    };
    at += 4 + length;
  }
}

/** @param at the position of the text's flags, which are followed by its letters */
function readText(data: DataView, at: number, length: number): string {
  // Bit 0 of the flags means two bytes per letter; otherwise the upper byte is zero and left out.
  // With the flags at 8, wide letters stand at 9, 11 and 13.
  const isWide = (data.getUint8(at) & 1) === 1;
  const letters = Array.from({ length }, (_, index) =>
    String.fromCharCode(isWide ? data.getUint16(at + 1 + index * 2, true) : data.getUint8(at + 1 + index)),
  );
  return letters.join('');
}

/**
 * Decodes a number in four bytes: an integer or the upper half of a float, either of them perhaps multiplied by 100.
 */
function shortNumber(bits: number): number {
  const parts = new DataView(new ArrayBuffer(8));
  // The two low bits are marks and not part of the number. In little-endian order, offset 4 is the
  // upper half of the float, and the lower half stays zero.
  parts.setUint32(4, bits & ~3, true);
  // The shift keeps the sign, so 0xfffffffe gives -1. With both marks set, 4939 gives 1234 and
  // then 12.34.
  const value = bits & 2 ? (bits | 0) >> 2 : parts.getFloat64(0, true);
  return bits & 1 ? value / 100 : value;
}

/** The texts of all cells. They continue in the records after the first, and a record may end within a text. */
function readStrings(stream: Uint8Array, first: DataView): string[] {
  const parts = [first];
  // The offset of a view counts from the start of the buffer, so that of the stream is taken off
  // to get a position within the stream.
  for (const { type, data } of readRecords(stream, first.byteOffset + first.byteLength - stream.byteOffset)) {
    if (type !== RECORD.more) break;
    parts.push(data);
  }
  let part = 0;
  // Two counts of four bytes come first; the second, at 4, is the number of texts stored here.
  let at = 8;
  const current = () => parts[part] ?? first;
  const atEnd = () => at >= current().byteLength;
  const skip = (count: number) => {
    // Formatting may run across several records, with no flags repeated at the border. From 90 in
    // a part of 100 bytes, skipping 30 leads to 20 in the next part.
    for (at += count; at > current().byteLength && part < parts.length - 1; ) {
      at -= current().byteLength;
      part += 1;
    }
  };
  const startNextPart = () => {
    if (!atEnd()) return;
    part += 1;
    at = 0;
  };

  const strings: string[] = [];
  for (let left = first.getUint32(4, true); left > 0; left--) {
    startNextPart();
    if (part >= parts.length) break;
    const length = current().getUint16(at, true);
    // Bit 3 announces formatting runs and bit 2 an extra block. Their sizes stand before the
    // letters, in this order, but their contents come after them.
    let flags = current().getUint8(at + 2);
    at += 3;
    const runs = flags & 8 ? current().getUint16(at, true) : 0;
    if (flags & 8) at += 2;
    const extra = flags & 4 ? current().getUint32(at, true) : 0;
    if (flags & 4) at += 4;
    let text = '';
    while (text.length < length) {
      if (atEnd()) {
        startNextPart();
        if (part >= parts.length) return strings;
        // A text that continues in another record states the width of its letters again.
        flags = current().getUint8(at);
        at += 1;
      }
      // Checked for each letter, because the width can change in the middle of a text.
      const isWide = (flags & 1) === 1;
      text += String.fromCharCode(isWide ? current().getUint16(at, true) : current().getUint8(at));
      at += isWide ? 2 : 1;
    }
    skip(runs * 4 + extra);
    strings.push(text);
  }
  return strings;
}
