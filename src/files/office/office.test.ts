/*
 * Checks the office viewer mostly from the outside: a case takes a sample file or zips a few XML
 * strings in memory, has `buildOfficeViewerHtml` turn them into a page, and looks for exact pieces
 * of its HTML. `sheetOf` feeds hand-written cells through the same path, as a workbook with one
 * sheet. Other cases call the layers below directly: the unpacking, the XML reader, the link
 * filter and the cell formats. The limits are tested just past their edge, where `endsAt` makes
 * the notice easy to find.
 */
import { readFileSync } from 'node:fs';
import { strToU8, zipSync } from 'fflate';
import { describe, expect, it } from 'vitest';
import { formatCell } from './cellFormat';
import { withSafeLinks } from './convertDocx';
import { openOfficePackage } from './officePackage';
import { buildOfficeViewerHtml, officeKindForExtension } from './officeViewer';
import { parseXml, readXml } from './xml';

/**
 * The extension picks the reader, and an unknown one fails the test at once. The name also becomes
 * the title of the page, which the markup test relies on.
 */
const pageOf = (name: string, base64: string) =>
  buildOfficeViewerHtml(
    officeKindForExtension(name.slice(name.lastIndexOf('.') + 1)) ?? expect.fail('no kind'),
    base64,
    name,
    endsAt,
  );
const endsAt = (place: string) => `Ends at ${place}`;
const sample = (name: string) => readFileSync(`local-platform/samples/${name}`, 'base64');
const archive = (parts: Record<string, string>) =>
  Buffer.from(
    zipSync(Object.fromEntries(Object.entries(parts).map(([path, text]) => [path, strToU8(text)]))),
  ).toString('base64');

/**
 * The cells land inside `sheetData` unescaped, so a caller can close that element, add a sibling
 * and open it again.
 */
const sheetOf = (cells: string, strings = '') =>
  archive({
    'xl/workbook.xml': '<workbook><sheets><sheet name="&lt;b&gt;" r:id="r1"/></sheets></workbook>',
    'xl/_rels/workbook.xml.rels':
      '<a><Relationship Id="r1" Type="x/worksheet" Target="worksheets/one.xml"/></a>',
    'xl/worksheets/one.xml': `<worksheet><sheetData>${cells}</sheetData></worksheet>`,
    'xl/sharedStrings.xml': `<sst>${strings}</sst>`,
  });

describe('documents of a real office program', () => {
  it('shows a letter with its list, table, picture and link', async () => {
    const page = await pageOf('Letter.docx', sample('Letter.docx'));
    expect(page).toContain('<li>Turn the beds and take out the stones.</li>');
    expect(page).toMatch(/<td><p>Tomatoes<\/p><\/td>/);
    expect(page).toContain('<img');
    expect(page).toContain('<a href="https://example.com/garden">the noticeboard</a>');
  });

  it.each(['Budget.xlsx', 'Budget.xls'])(
    'shows the sheets of %s with the formats of their cells',
    async (name) => {
      const page = await pageOf(name, sample(name));
      // The brackets on both sides make the whole cell match: "1,240.00" would not be found in a
      // cell that reads "11,240.00".
      for (const text of ['2029-03-04', '1,240.00', '96%', '1,295.40', 'Fence and posts'])
        expect(page).toContain(`>${text}</td>`);
      // Sheets are numbered from 0, so `s1` is the second tab.
      expect(page).toContain('<label for="s1">Beds</label>');
    },
  );

  it('shows slides with their texts, pictures and shapes where they belong', async () => {
    const page = await pageOf('Talk.pptx', sample('Talk.pptx'));
    expect(page.match(/class="slide"/g)).toHaveLength(2);
    expect(page).toMatch(/font-weight:700;color:#ffffff">A garden in three months/i);
    // `i0` is the class of the first picture that the page admits; the pattern asks for a left
    // edge between 50% and 60% of the slide.
    expect(page).toMatch(/class="shape picture i0" style="left:5\d\./);
    expect(page).toContain('<ellipse');
  });
});

describe('hostile documents', () => {
  it('rejects one that unpacks to more than it states', async () => {
    const bomb = Buffer.from(zipSync({ 'word/document.xml': new Uint8Array(3_000_000) }));
    // An archive states the unpacked size twice, in its directory and before the data. Both are
    // overwritten with 10, so only counting the 3,000,000 real bytes can trip the limit of
    // 2,000,000.
    const SIZE_AT = [
      ['PK\x01\x02', 24],
      ['PK\x03\x04', 22],
    ] as const;
    for (const [sign, at] of SIZE_AT) bomb.writeUInt32LE(10, bomb.indexOf(sign) + at);
    await expect(openOfficePackage(bomb.toString('base64'), 2_000_000)).rejects.toThrow('unfolds to more');
  });

  it.each(['a.docx', 'a.xlsx', 'a.xls', 'a.pptx'])('rejects %s if it is no document', async (name) => {
    await expect(pageOf(name, Buffer.from('<html>Not found').toString('base64'))).rejects.toThrow();
    // Unlike the line before, this is a sound archive, which merely holds no part of an office
    // document.
    await expect(pageOf(name, archive({ 'a.txt': 'a' }))).rejects.toThrow();
  });

  it('shows markup as the text that it is, and closes the page to scripts and the network', async () => {
    // Escaped once for the XML of the sheet. Reading turns it into real markup and the page
    // escapes it again, so the same string is expected in the cell.
    const script = '&lt;script&gt;alert(1)&lt;/script&gt;';
    const page = await pageOf(
      '"><script>.xlsx',
      sheetOf(`<row><c t="inlineStr"><is><t>${script}</t></is></c></row>`),
    );
    expect(page).toContain(`>${script}</td>`);
    expect(page).toContain('<title>&quot;&gt;&lt;script&gt;.xlsx</title>');
    // The one script is the page's own, which carries the nonce.
    expect(page.match(/<script/g)).toHaveLength(1);
    expect(page).toMatch(/default-src 'none'; img-src data:; style-src 'unsafe-inline'; script-src 'nonce-/);
  });

  it('keeps no link but those of the web and of the page', () => {
    // A refused link loses its `href` but keeps its other attributes and its text.
    const links = ['javascript:alert(1)', 'https://a.b', '#note', 'file:///etc/passwd'].map(
      (href) => `<a id="x" href="${href}">a</a>`,
    );
    expect(withSafeLinks(links.join(''))).toBe(
      '<a id="x">a</a><a id="x" href="https://a.b">a</a><a id="x" href="#note">a</a><a id="x">a</a>',
    );
  });

  it('reads XML of any shape in linear time', () => {
    // Each piece opens something that it doesn't close. A reader that searched for the missing end
    // anew at every piece would walk the rest of the text 100,000 times. The bound leaves room for
    // two results per piece.
    for (const piece of ['<!--', '<a b="', '<![CDATA[', '&#x', '<a ', "<a 'b>"]) {
      expect([...readXml(piece.repeat(100_000))].length).toBeLessThan(200_002);
    }
    expect(() => parseXml('<a>'.repeat(10_000))).toThrow('nested too deeply');
    // Covers a dropped name prefix, a ">" inside quotes, a comment that vanishes, and a CDATA
    // section whose markup stays text.
    expect(
      parseXml('<a:b c="1&amp;2" d=\'>\'>x<!-- y -->&#x41;<![CDATA[<z>]]></a:b>').children,
    ).toMatchObject([{ name: 'b', attributes: { c: '1&2', d: '>' }, text: 'xA<z>' }]);
  });
});

it('places cells without a position one after another, and merged cells over their whole range', async () => {
  // The first row and its cells state no position and become A1 and B1. The shared string reads
  // "ac", because the `rPh` part is passed over. Row 2 is absent, yet must be drawn.
  const rows = '<row><c><v>1</v></c><c t="s"><v>0</v></c></row><row r="3"><c r="C3" t="b"><v>1</v></c></row>';
  const merged = '</sheetData><mergeCells><mergeCell ref="A2:B3"/></mergeCells><sheetData>';
  const page = await pageOf(
    'a.xlsx',
    sheetOf(rows + merged, '<si><t>a</t><rPh><t>b</t></rPh><r><t>c</t></r></si>'),
  );
  expect(page).toContain('<tr><th>1</th><td class="number">1</td><td>ac</td><td></td></tr>');
  // A2 spans two rows and two columns, so row 2 adds just C2 and row 3 just C3; A3 and B3 get no
  // cell of their own.
  expect(page).toContain(
    '<tr><th>2</th><td rowspan="2" colspan="2"></td><td></td></tr><tr><th>3</th><td>TRUE</td></tr>',
  );
});

it('says where the page of a very large document ends', async () => {
  // One row more than the 2000 that are shown.
  const rows = '<row><c><v>1</v></c></row>'.repeat(2001);
  expect(await buildOfficeViewerHtml('sheet', sheetOf(rows), 'a', endsAt)).toContain('>Ends at A2000<');
  // The single value lies past the limit, so the grid stays empty and the notice names the last
  // place that could be shown: column 200, which is GR, in row 2000.
  const late = sheetOf('<row r="2001"><c><v>1</v></c></row>');
  expect(await buildOfficeViewerHtml('sheet', late, 'a', endsAt)).toContain('>Ends at GR2000<');

  // The 51st sheet keeps its tab, but its section holds just the notice, which names the last
  // sheet that was read.
  const sheets = Array.from({ length: 51 }, (_, index) => `<sheet name="No ${index + 1}"/>`);
  const workbook = archive({ 'xl/workbook.xml': `<workbook><sheets>${sheets.join('')}</sheets></workbook>` });
  const book = await buildOfficeViewerHtml('sheet', workbook, 'a', endsAt);
  expect(book).toMatch(/>No 51<\/label>.*<section id="t50"><p class="rest">Ends at No 50</);

  const slides = `<presentation><sldIdLst>${'<sldId/>'.repeat(301)}</sldIdLst></presentation>`;
  const talk = archive({ 'ppt/presentation.xml': slides });
  expect(await buildOfficeViewerHtml('slides', talk, 'a', endsAt)).toContain('>Ends at 300/301<');
});

it.each([
  [1234.5, '#,##0.00', '1,234.50'],
  [-1234.5, '#,##0.0;(#,##0.0)', '(1,234.5)'],
  [0.1 + 0.2, 'General', '0.3'],
  [0.256, '0.0%', '25.6%'],
  [12, '"€ "0', '€ 12'],
  [1_000_000, '[$¥-804]#,##0', '¥1,000,000'],
  [1234.5678, '0.0000', '1234.5678'],
  [47_189.5, 'yyyy-mm-dd hh:mm', '2029-03-12 12:00'],
  [47_189.75, 'd mmm yy, h:mm AM/PM', '12 Mar 29, 6:00 PM'],
  [1.5, '[h]:mm', '36:00'],
  [0.0104, 'mm:ss', '14:58'],
])('writes %s in the format %s as %s', (value, format, text) => {
  expect(formatCell(value, format)).toBe(text);
});

it('opens an archive whose parts state their sizes only after their data', async () => {
  const document = await openOfficePackage(sample('Letter.docx'));
  // The leading slash is dropped before the lookup.
  expect(document.text('/word/document.xml')).toContain('The garden in spring');
  expect(document.bytes('word/none.xml')).toBeUndefined();
});
