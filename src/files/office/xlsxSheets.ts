/** Reads the sheets of a workbook. */
import { builtInFormat } from './cellFormat';
import type { OfficePackage } from './officePackage';
import { relatedParts } from './relatedParts';
import { type CellLook, type CellValue, SHEETS_MAX, type Sheet, SheetGrid } from './sheets';
import { childrenNamed, descendants, find, parseXml, readXml, type XmlElement } from './xml';

/**
 * Cells point into both lists by index, so neither may be sorted or filtered.
 */
type Workbook = { strings: readonly string[]; looks: readonly CellLook[]; since1904: boolean };

export function xlsxSheets(document: OfficePackage): Sheet[] {
  const root = parseXml(document.text('xl/workbook.xml'));
  const parts = relatedParts(document, 'xl/workbook.xml');
  // A missing attribute becomes an empty text and so counts as false.
  const since1904 = /^(1|true)$/.test(find(root, 'workbook/workbookPr')?.attributes.date1904 ?? '');
  const workbook = { strings: sharedStrings(document), looks: cellLooks(document), since1904 };
  // A sheet left out of view is marked "hidden" or "veryHidden", so the test is on the ending they
  // share.
  return descendants(root, 'sheet')
    .filter(({ attributes }) => !attributes.state?.endsWith('idden'))
    .map(({ attributes }, index) => {
      const path = parts.get(attributes['r:id'] ?? '')?.path ?? '';
      // Counted after the filter, so hidden sheets do not use up the limit.
      const grid = index < SHEETS_MAX ? readGrid(document.text(path), workbook) : null;
      return { name: attributes.name ?? '', grid };
    });
}

/**
 * Goes through the cells as events, without building a tree of the whole sheet. An opening "c"
 * sets the position, type and style, the texts inside it add to the value, and its closing tag
 * puts the cell into the grid.
 */
function readGrid(xml: string, workbook: Workbook): SheetGrid {
  const grid = new SheetGrid(workbook.since1904);
  let cell: { type?: string; style: number } = { style: 0 };
  /** Some programs omit the position of a row or a cell, which then follows the previous one. */
  let row = -1;
  let column = -1;
  let value = '';
  // True only directly inside "v" or "t", which keeps the text of a formula out of the value.
  let isValue = false;
  for (const event of readXml(xml)) {
    if (event.type === 'text') {
      if (isValue) value += event.text;
    } else if (event.type === 'open') {
      if (event.name === 'row') {
        // Positions in the file count from 1. Without one, row + 2 - 1 is the next row, and the
        // first row comes out as 0.
        row = Number(event.attributes().r ?? row + 2) - 1;
        column = -1;
      }
      if (event.name === 'c') {
        const { r, t: type, s } = event.attributes();
        // A stated position overrides the row as well. Without one, the -1 set by the row makes
        // its first cell column 0.
        if (r) [row, column] = placeOf(r);
        else column += 1;
        cell = { type, style: Number(s ?? 0) };
        // Emptied per cell and not per "t", so the pieces of a formatted text are joined.
        value = '';
      }
      isValue = event.name === 'v' || event.name === 't';
    } else {
      isValue = false;
      if (event.name === 'sheetData') break;
      // Closing tags such as that of "v" only end the value. An empty cell like <c r="B3" s="4"/>
      // also yields a close, so it is put with its look.
      if (event.name !== 'c') continue;
      if (!grid.put(row, column, cellValue(value, cell.type, workbook.strings), workbook.looks[cell.style]))
        break;
    }
  }
  // The merged ranges stand after the cells.
  const mergedAt = xml.lastIndexOf('<mergeCells');
  if (mergedAt >= 0) {
    for (const { attributes } of descendants(parseXml(xml.slice(mergedAt)), 'mergeCell')) {
      // "A1:C2" becomes merge(0, 0, 1, 2). A single name serves as both start and end.
      const [start = '', end = start] = (attributes.ref ?? '').split(':');
      grid.merge(...placeOf(start), ...placeOf(end));
    }
  }
  return grid;
}

function cellValue(value: string, type: string | undefined, strings: readonly string[]): CellValue {
  switch (type) {
    case 's':
      return strings[Number(value)] ?? '';
    case 'b':
      return value === '1';
    case undefined:
    case 'n':
      // Number('') is 0, so without the first test an empty cell would show a zero. Text that is
      // no finite number is kept as it is.
      return value !== '' && Number.isFinite(Number(value)) ? Number(value) : value;
    default:
      return value;
  }
}

/**
 * Joins all "t" texts of an "si" into one entry. An empty "si" still adds an entry, because cells
 * refer to the texts by position.
 */
function sharedStrings(document: OfficePackage): string[] {
  const strings: string[] = [];
  let text = '';
  let isText = false;
  /** True inside the phonetic reading of a Japanese text, which is not shown. */
  let isReading = false;
  for (const event of readXml(document.text('xl/sharedStrings.xml'))) {
    if (event.type === 'text') {
      if (isText && !isReading) text += event.text;
      continue;
    }
    const isOpen = event.type === 'open';
    if (event.name === 't') isText = isOpen;
    if (event.name === 'rPh') isReading = isOpen;
    if (event.name !== 'si') continue;
    if (!isOpen) strings.push(text);
    text = '';
  }
  return strings;
}

/**
 * Gives one look per "xf" in the order of the file, which is the index that cells state. If the
 * styles lack a list, the lookups give empty lists or undefined, and the rules concerned drop out.
 */
function cellLooks(document: OfficePackage): CellLook[] {
  const sheet = find(parseXml(document.text('xl/styles.xml')), 'styleSheet');
  // Keyed by the id as text, so look it up before turning the id into a number.
  const formats = new Map(
    childrenNamed(find(sheet, 'numFmts'), 'numFmt').map(({ attributes }) => [
      attributes.numFmtId,
      attributes.formatCode ?? '',
    ]),
  );
  const fonts = childrenNamed(find(sheet, 'fonts'), 'font');
  const fills = childrenNamed(find(sheet, 'fills'), 'fill');
  return childrenNamed(find(sheet, 'cellXfs'), 'xf').map((look) => {
    const { numFmtId = '0', fontId, fillId } = look.attributes;
    const font = fonts[Number(fontId)];
    const fill = find(fills[Number(fillId)], 'patternFill');
    const align = find(look, 'alignment')?.attributes.horizontal ?? '';
    // Rules that do not apply are false or empty and are filtered out below. For a solid fill, the
    // foreground color is the one that covers the cell.
    const rules = [
      isOn(find(font, 'b')) && 'font-weight:600',
      isOn(find(font, 'i')) && 'font-style:italic',
      colorRule('color', find(font, 'color')),
      fill?.attributes.patternType === 'solid' && colorRule('background', find(fill, 'fgColor')),
      /^(left|center|right)$/.test(align) && `text-align:${align}`,
    ];
    return {
      format: formats.get(numFmtId) ?? builtInFormat(Number(numFmtId)),
      css: rules.filter(Boolean).join(';'),
    };
  });
}

/**
 * The bare element, as in <b/>, means on; only a value of "0" or "false" turns it off.
 */
function isOn(flag: XmlElement | undefined): boolean {
  return flag !== undefined && !/^(0|false)$/.test(flag.attributes.val ?? '');
}

function colorRule(property: string, color: XmlElement | undefined): string {
  // The optional first pair of digits is the opacity and is dropped: "FF3366CC" gives #3366CC.
  // Colors stated in another way, such as by theme, give no rule.
  const [, rgb] = /^(?:[\da-f]{2})?([\da-f]{6})$/i.exec(color?.attributes.rgb ?? '') ?? [];
  return rgb ? `${property}:#${rgb}` : '';
}

/** Row and column from 0, of a name such as "B3". */
function placeOf(name: string): [row: number, column: number] {
  // An unreadable name falls back to A1, which is row 0 and column 0.
  const [, letters = 'A', digits = '1'] = /^([A-Z]{1,3})(\d{1,7})/i.exec(name) ?? [];
  // Letters count from 1 to 26, so "AB" is 1 * 26 + 2 = 28, and column 27 from 0.
  const column = [...letters.toUpperCase()].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0);
  return [Number(digits) - 1, column - 1];
}
