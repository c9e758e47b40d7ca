/**
 * Writes what phones need late or never to src/assets/largeTexts: libraries that run within a page, and an icon set.
 * There they are files of the app, which `src/platform/largeText.ts` reads. In the bytecode they would take 8 MB, which every
 * update of the app would download again.
 */
const { copyFileSync, mkdirSync, writeFileSync } = require('node:fs');
const path = require('node:path');

const FOLDER = path.join(__dirname, '../src/assets/largeTexts');

const LIBRARIES = {
  mammoth: 'mammoth/mammoth.browser.min.js',
  mermaid: 'mermaid/dist/mermaid.min.js',
  pdf: 'pdfjs-dist/legacy/build/pdf.min.mjs',
  pdfWorker: 'pdfjs-dist/legacy/build/pdf.worker.min.mjs',
};

module.exports = function writeLargeTexts() {
  mkdirSync(FOLDER, { recursive: true });
  for (const [name, script] of Object.entries(LIBRARIES)) {
    copyFileSync(require.resolve(script), path.join(FOLDER, `${name}.txt`));
  }
  writeFileSync(path.join(FOLDER, 'materialIcons.txt'), JSON.stringify(require('@mdi/js')));
};
