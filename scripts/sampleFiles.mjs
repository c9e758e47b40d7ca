/**
 * Creates the local platform's sample files, one of each type that the app previews, with common programs: node
 * scripts/sampleFiles.mjs. Needs LibreOffice, ffmpeg and ImageMagick. The files are committed, so run it only to change
 * them.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';

/**
 * Resolved from the current directory, so the script must be started in the project's root. Each
 * run deletes this folder first: whatever should stay in it has to be made below.
 */
const FOLDER = resolve('local-platform/samples');

/**
 * `picture` is a PNG in base64. As a data URL it travels inside the HTML, so the conversion needs
 * no second file.
 */
const LETTER = (
  picture,
) => `<html><head><meta charset="utf-8"><title>The garden in spring</title></head><body>
<h1>The garden in spring</h1>
<p>This is what we do until <b>the end of May</b>. The beds are numbered from the <i>south wall</i>; the plan is on
<a href="https://example.com/garden">the noticeboard</a>.</p>
<h2>First steps</h2>
<ol><li>Turn the beds and take out the stones.</li><li>Mix in the compost of last year.</li><li>Water, and wait a week.</li></ol>
<h2>What goes where</h2>
<table border="1" cellpadding="4"><tr><th>Bed</th><th>Plant</th><th>Water a day</th></tr>
<tr><td>1</td><td>Tomatoes</td><td>18 l</td></tr><tr><td>2</td><td>Beans</td><td>12 l</td></tr>
<tr><td>3</td><td>Carrots</td><td>6 l</td></tr></table>
<p></p>
<p><img src="data:image/png;base64,${picture}" width="320" height="200" alt="The beds from above"></p>
<p>The neighbours have asked for a fence. We answer them <u>after</u> the beans are in.</p>
</body></html>`;

/**
 * Wraps the content in a flat OpenDocument file, which is a single XML text instead of a zip
 * archive. `kind` completes the MIME type and must fit the element in `body`: 'spreadsheet' goes
 * with `office:spreadsheet`. Styles that `body` names have to be defined in `styles`.
 */
const office = (kind, styles, body) => `<?xml version="1.0" encoding="UTF-8"?>
<office:document xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0"
 xmlns:style="urn:oasis:names:tc:opendocument:xmlns:style:1.0" xmlns:text="urn:oasis:names:tc:opendocument:xmlns:text:1.0"
 xmlns:table="urn:oasis:names:tc:opendocument:xmlns:table:1.0" xmlns:draw="urn:oasis:names:tc:opendocument:xmlns:drawing:1.0"
 xmlns:fo="urn:oasis:names:tc:opendocument:xmlns:xsl-fo-compatible:1.0"
 xmlns:svg="urn:oasis:names:tc:opendocument:xmlns:svg-compatible:1.0"
 xmlns:number="urn:oasis:names:tc:opendocument:xmlns:datastyle:1.0" xmlns:xlink="http://www.w3.org/1999/xlink"
 xmlns:presentation="urn:oasis:names:tc:opendocument:xmlns:presentation:1.0"
 xmlns:of="urn:oasis:names:tc:opendocument:xmlns:of:1.2" office:version="1.3" office:mimetype="application/vnd.oasis.opendocument.${kind}">
<office:automatic-styles>${styles}</office:automatic-styles><office:body>${body}</office:body></office:document>`;

/**
 * The value goes into the XML as it is, so special characters must already be escaped. `look` is
 * the name of a cell style in BUDGET.
 */
const text = (value, look = 'plain') =>
  `<table:table-cell table:style-name="${look}" office:value-type="string"><text:p>${value}</text:p></table:table-cell>`;
/**
 * The cell holds the bare value and no text. Its style decides how it looks: 1240 as 'money' gets
 * two decimals and a thousands separator.
 */
const number = (value, look) =>
  `<table:table-cell table:style-name="${look}" office:value-type="float" office:value="${value}"/>`;
/**
 * The cell holds a formula without a result, so LibreOffice has to calculate it. References are in
 * OpenFormula's notation: `[.C2]` is cell C2 of the same sheet.
 */
const sum = (formula, look) =>
  `<table:table-cell table:style-name="${look}" table:formula="of:=${formula}"/>`;
/**
 * Takes an ISO date such as 2029-03-04. The style 'day' shows it in the same order, year first.
 */
const date = (value) =>
  `<table:table-cell table:style-name="day" office:value-type="date" office:date-value="${value}"/>`;
const row = (...cells) => `<table:table-row>${cells.join('')}</table:table-row>`;

/**
 * The formulas depend on the order of the rows: the heading is row 1, the prices are C2 to C4 and
 * their sum is C5, so a further row means changing them. The sum is 23.5 + 1240 + 31.9 = 1295.4,
 * and the shares appear as 2 %, 96 % and 2 %.
 */
const BUDGET = office(
  'spreadsheet',
  `<number:date-style style:name="N1"><number:year number:style="long"/><number:text>-</number:text><number:month number:style="long"/><number:text>-</number:text><number:day number:style="long"/></number:date-style>
<number:number-style style:name="N2"><number:number number:decimal-places="2" number:min-decimal-places="2" number:min-integer-digits="1" number:grouping="true"/></number:number-style>
<number:percentage-style style:name="N3"><number:number number:decimal-places="0" number:min-integer-digits="1"/><number:text>%</number:text></number:percentage-style>
<style:style style:name="plain" style:family="table-cell"/>
<style:style style:name="head" style:family="table-cell"><style:table-cell-properties fo:background-color="#dcefd8"/><style:text-properties fo:font-weight="bold"/></style:style>
<style:style style:name="day" style:family="table-cell" style:data-style-name="N1"/>
<style:style style:name="money" style:family="table-cell" style:data-style-name="N2"/>
<style:style style:name="total" style:family="table-cell" style:data-style-name="N2"><style:text-properties fo:font-weight="bold" fo:color="#2e7d32"/></style:style>
<style:style style:name="share" style:family="table-cell" style:data-style-name="N3"/>`,
  `<office:spreadsheet><table:table table:name="Spending">
${row(text('Day', 'head'), text('What', 'head'), text('Price', 'head'), text('Share', 'head'))}
${row(date('2029-03-04'), text('Seeds'), number(23.5, 'money'), sum('[.C2]/[.C$5]', 'share'))}
${row(date('2029-03-11'), text('Fence and posts'), number(1240, 'money'), sum('[.C3]/[.C$5]', 'share'))}
${row(date('2029-04-02'), text('Watering can'), number(31.9, 'money'), sum('[.C4]/[.C$5]', 'share'))}
${row(text(''), text('Together', 'head'), sum('SUM([.C2:.C4])', 'total'), text(''))}
</table:table><table:table table:name="Beds">
${row(text('Bed', 'head'), text('Plant', 'head'))}${row(number(1, 'plain'), text('Tomatoes'))}${row(number(2, 'plain'), text('Beans'))}
</table:table></office:spreadsheet>`,
);

/**
 * Places a text box, measured in centimetres, with a paragraph for each line. `style` stands for
 * two styles, one for the paragraph and one with the suffix `-text` for its characters. `letters`
 * defines both under these names, and the presentation must also define 'clear'.
 */
const box = (x, y, width, height, style, ...lines) =>
  `<draw:frame draw:style-name="clear" svg:x="${x}cm" svg:y="${y}cm" svg:width="${width}cm" svg:height="${height}cm"><draw:text-box>${lines
    .map(
      (line) =>
        `<text:p text:style-name="${style}"><text:span text:style-name="${style}-text">${line}</text:span></text:p>`,
    )
    .join('')}</draw:text-box></draw:frame>`;
/**
 * Defines the pair of styles that `box` uses: alignment belongs to the paragraph, size and colour
 * to the characters. `extra` is inserted as further XML attributes of the characters.
 */
const letters = (name, size, extra = '', align = 'start') =>
  `<style:style style:name="${name}" style:family="paragraph"><style:paragraph-properties fo:text-align="${align}"/></style:style>
<style:style style:name="${name}-text" style:family="text"><style:text-properties fo:font-size="${size}pt" fo:font-family="Liberation Sans" ${extra}/></style:style>`;

/**
 * A function, since the picture exists only after ImageMagick has run. Shapes are painted in the
 * order of the XML, so the green band comes first and the sun and the title lie on top. The
 * picture's frame keeps the proportions of 320 × 200 pixels: 11 cm / 1.6 is about 6.9 cm.
 */
const TALK = (picture) =>
  office(
    'presentation',
    `<style:style style:name="clear" style:family="graphic"><style:graphic-properties draw:stroke="none" draw:fill="none"/></style:style>
<style:style style:name="band" style:family="graphic"><style:graphic-properties draw:stroke="none" draw:fill="solid" draw:fill-color="#2e7d32"/></style:style>
<style:style style:name="sun" style:family="graphic"><style:graphic-properties draw:stroke="none" draw:fill="solid" draw:fill-color="#f4b942"/></style:style>
${letters('title', 40, 'fo:font-weight="bold" fo:color="#ffffff"')}${letters('head', 30, 'fo:font-weight="bold" fo:color="#2e7d32"')}
${letters('line', 20)}${letters('small', 16, 'fo:color="#d6ecd7"')}`,
    `<office:presentation>
<draw:page draw:name="Title"><draw:rect draw:style-name="band" svg:x="0cm" svg:y="0cm" svg:width="28cm" svg:height="21cm"/>
<draw:ellipse draw:style-name="sun" svg:x="20cm" svg:y="2cm" svg:width="5cm" svg:height="5cm"/>
${box(2, 8, 24, 3, 'title', 'A garden in three months')}${box(2, 11.5, 24, 2, 'small', 'What we plan, and what it costs')}</draw:page>
<draw:page draw:name="Steps">${box(2, 1.5, 24, 2, 'head', 'Step by step')}
${box(2, 5, 12, 8, 'line', '• March: turn the beds', '• April: sow the carrots', '• May: plant the beans')}
<draw:frame draw:style-name="clear" svg:x="15cm" svg:y="5cm" svg:width="11cm" svg:height="6.9cm"><draw:image><office:binary-data>${picture}</office:binary-data></draw:image></draw:frame></draw:page>
</office:presentation>`,
  );

/**
 * The button shows whether scripts run in a preview: each click takes 10 litres off, from 36 to
 * 26, 16, 6 and then 0, where `Math.max` stops it.
 */
const PAGE = `<!doctype html>
<title>Watering plan</title>
<style>body { font: 16px system-ui; max-width: 40em; margin: 2em auto; padding: 0 1em } button { font: inherit }</style>
<h1>Watering plan</h1>
<p>Today the beds need <output>36</output> litres.</p>
<button onclick="const o = document.querySelector('output'); o.value = Math.max(0, o.value - 10)">It rains</button>
`;

const DRAWING = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 160" width="240" height="160">
  <rect width="240" height="160" fill="#dff3fb"/><circle cx="196" cy="40" r="20" fill="#f4b942"/>
  <path d="M0 120q60-30 120 0t120 0v40H0z" fill="#5fa55a"/>
  <path d="M80 122V84m0 10q-20 0-20-18 20 0 20 18m0 0q20 0 20-18-20 0-20 18" fill="#2e7d32" stroke="#2e7d32" stroke-width="4"/>
</svg>
`;

/**
 * The link to Letter.docx is relative, so it depends on the name that the converted letter gets
 * below.
 */
const NOTES = `# Notes on the beds

The **south bed** dries out first. See the [letter](Letter.docx) and [the weather](https://example.com/weather).

- [x] Measure the beds
- [ ] Buy seeds

\`\`\`ts
const litres = beds.reduce((sum, bed) => sum + bed.litres, 0);
\`\`\`
`;

/**
 * Starts a program without a shell, so spaces and `#` in the options need no quoting. Its output
 * is dropped but its errors are shown. A program that is missing or fails throws, which ends the
 * script.
 */
const run = (program, ...options) =>
  execFileSync(program, options, { stdio: ['ignore', 'ignore', 'inherit'] });

/**
 * Holds sources and intermediate results, which don't belong among the samples. It is removed at
 * the end, so after a failure it is still there to look at.
 */
const work = mkdtempSync(join(tmpdir(), 'samples-'));
const inWork = (name) => join(work, name);
const made = (name) => join(FOLDER, name);
/**
 * Converts a file of the work folder and puts the result into FOLDER, under the same name with a
 * new extension. In `type`, the extension comes before the colon and LibreOffice's export filter
 * after it. The separate profile keeps the call from being handed to a LibreOffice that is already
 * open.
 */
const convert = (source, type, filter) =>
  run(
    'soffice',
    `-env:UserInstallation=file://${inWork('profile')}`,
    '--headless',
    ...(filter ? [`--infilter=${filter}`] : []),
    '--convert-to',
    type,
    '--outdir',
    FOLDER,
    inWork(source),
  );

rmSync(FOLDER, { recursive: true, force: true });
mkdirSync(FOLDER, { recursive: true });

/**
 * ImageMagick applies options in order: the fill colour must come before the shapes that use it.
 */
const beds = ['-size', '320x200', 'gradient:#a8d08d-#4f7f3a', '-fill', '#7a5230'];
/**
 * `bed(25)` gives `rectangle 25,30 95,170`. With 125 and 225, the three beds are 30 pixels apart
 * and 25 from both sides of the picture.
 */
const bed = (x) => `rectangle ${x},30 ${x + 70},170`;
// This runs ImageMagick's program `convert`, not the function above. Fewer colours make a smaller
// PNG, and both the letter and the presentation contain it.
run(
  'convert',
  ...beds,
  '-draw',
  bed(25),
  '-draw',
  bed(125),
  '-draw',
  bed(225),
  '-colors',
  '32',
  inWork('beds.png'),
);
// The second point of the circle lies on its edge, so the radius is 430 − 360 = 70. The blur comes
// between the sun and the hills: it softens the sun, while the hills keep a sharp edge.
run(
  'convert',
  ...['-size', '900x600', 'gradient:#1f3b5c-#f7b267'],
  ...['-fill', '#ffe3a8', '-draw', 'circle 620,430 620,360', '-blur', '0x3'],
  ...['-fill', '#22313a', '-draw', 'path "M0,520 Q220,430 460,500 T900,470 L900,600 L0,600 Z"'],
  ...['-quality', '75', made('Evening sky.jpg')],
);

const picture = readFileSync(inWork('beds.png'), 'base64');
writeFileSync(inWork('Letter.html'), LETTER(picture));
// The import filter makes LibreOffice open the HTML as a normal text document rather than as a web
// page.
convert('Letter.html', 'odt', 'HTML (StarWriter)');
// `convert` writes into FOLDER but reads from the work folder, so the ODT moves there as the
// source of the next two steps. `mv` also works when the two folders are on different file
// systems.
run('mv', made('Letter.odt'), inWork('Letter.odt'));
convert('Letter.odt', 'docx:MS Word 2007 XML');
convert('Letter.odt', 'pdf');
writeFileSync(inWork('Budget.fods'), BUDGET);
convert('Budget.fods', 'xlsx:Calc MS Excel 2007 XML');
convert('Budget.fods', 'xls:MS Excel 97');
writeFileSync(inWork('Talk.fodp'), TALK(picture));
convert('Talk.fodp', 'pptx:Impress MS PowerPoint 2007 XML');

/**
 * FFmpeg generates the input itself: 4 seconds at 15 frames each, so 60 frames.
 */
const film = ['-f', 'lavfi', '-i', 'gradients=s=480x270:d=4:r=15:speed=0.03:c0=#2b5876:c1=#f2a65a'];
const sound = ['-f', 'lavfi', '-i', 'sine=f=330:d=4', '-f', 'lavfi', '-i', 'sine=f=440:d=4'];
/**
 * Mixes both tones into one. The fade begins at 3 s and lasts 1 s, so it ends with the tones.
 * Another duration there needs another start here.
 */
const chord = ['-filter_complex', 'amix=inputs=2,afade=out:st=3:d=1'];
// `yuv420p` is the pixel format that players commonly support, and it needs an even width and
// height. `+faststart` moves the index to the front, so playback can begin before the whole file
// has loaded.
run(
  'ffmpeg',
  '-v',
  'error',
  ...film,
  '-c:v',
  'libx264',
  '-crf',
  '32',
  '-pix_fmt',
  'yuv420p',
  '-movflags',
  '+faststart',
  made('Sunset.mp4'),
);
run('ffmpeg', '-v', 'error', ...sound, ...chord, '-b:a', '48k', made('Bell.mp3'));

writeFileSync(made('Watering plan.html'), PAGE);
writeFileSync(made('Sprout.svg'), DRAWING);
writeFileSync(made('Notes.md'), NOTES);
writeFileSync(made('Seed mix.bin'), Buffer.from([0, 1, 2, 3, 250, 251, 252, 253]));
rmSync(work, { recursive: true });

// Prints the sizes in bytes, since the files are committed and should stay small.
for (const name of readdirSync(FOLDER)) console.log(String(statSync(made(name)).size).padStart(8), name);
