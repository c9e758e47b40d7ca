/**
 * Fonts of older Chinese, Japanese and Korean PDFs name a table of their characters instead of holding it. This writes
 * those that the format defines to src/components/files/viewer/characterMaps:  node scripts/pdfCharacterMaps.mjs
 * Run it after an update of pdfjs-dist.
 */
import { copyFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';

const SOURCE = 'node_modules/pdfjs-dist/cmaps';
const TARGET = 'src/components/files/viewer/characterMaps';

/** Each encoding exists for horizontal and for vertical writing. */
const ENCODINGS = [
  ...['GB-EUC', 'GBpc-EUC', 'GBK-EUC', 'GBKp-EUC', 'GBK2K', 'UniGB-UCS2', 'UniGB-UTF16'],
  ...['B5pc', 'HKscs-B5', 'ETen-B5', 'ETenms-B5', 'CNS-EUC', 'UniCNS-UCS2', 'UniCNS-UTF16'],
  ...['90ms-RKSJ', '90msp-RKSJ', '90pv-RKSJ', 'Add-RKSJ', 'EUC', 'Ext-RKSJ'],
  ...['UniJIS-UCS2', 'UniJIS-UCS2-HW', 'UniJIS-UTF16'],
  ...['KSC-EUC', 'KSCms-UHC', 'KSCms-UHC-HW', 'KSCpc-EUC', 'UniKS-UCS2', 'UniKS-UTF16'],
];
const NAMES = [
  ...ENCODINGS.flatMap((encoding) => [`${encoding}-H`, `${encoding}-V`]),
  ...['H', 'V', '83pv-RKSJ-H'],
  // Maps the characters of a font to Unicode.
  ...['GB1', 'CNS1', 'Japan1', 'Korea1'].map((characters) => `Adobe-${characters}-UCS2`),
];

rmSync(TARGET, { recursive: true, force: true });
mkdirSync(TARGET);
copyFileSync(`${SOURCE}/LICENSE`, `${TARGET}/LICENSE`);
for (const name of NAMES) {
  const data = readFileSync(`${SOURCE}/${name}.bcmap`, 'base64');
  writeFileSync(`${TARGET}/${name}.json`, `${JSON.stringify({ data }, null, 2)}\n`);
}
