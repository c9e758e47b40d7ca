/** What phones read from files of the app works as it does in browsers, where it is part of the code. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { runInNewContext } from 'node:vm';
import { expect, test } from '@jest/globals';
import { loadPdfLibrary } from '@/components/files/viewer/pdfLibrary';
import { buildPdfPage } from '@/components/files/viewer/pdfPage';
import { readCharacterMap } from '@/components/files/viewer/readCharacterMap';
import { loadFormulaFont } from '@/components/markdown/loadFormulaFont';
import { importMaterialIcons, importOtherIcons } from '@/components/ui/icons/largeIconSets';
import { buildOfficeViewerHtml } from '@/files/office/officeViewer';

test('a PDF gets its viewer, and the character maps that it asks for at the same time', async () => {
  expect(buildPdfPage(await loadPdfLibrary())).toMatch(/globalThis\.pdfjs=\{[^}]*getDocument:/);
  const maps = await Promise.all(['UniGB-UCS2-H', 'UniJIS-UCS2-H', 'No-Such-H'].map(readCharacterMap));
  expect(maps).toEqual([expect.any(String), expect.any(String), null]);
});

test('both icon sets have their shapes', async () => {
  expect((await importOtherIcons()).accessibility).toEqual([[0, expect.stringMatching(/^M/)]]);
  expect((await importMaterialIcons()).mdiAccountBox).toMatch(/^M/);
});

test('a formula has the characters of every alphabet', async () => {
  await loadFormulaFont();
  const { typesetTex } = require('@/components/markdown/typesetTex');
  const { svg } = await typesetTex(String.raw`x + \mathfrak{g} + \mathcal{L} + \mathbb{R}`, true);
  expect(svg).not.toContain('<text');
  expect(svg.match(/<path/g).length).toBeGreaterThanOrEqual(5);
});

test('the page of a text document converts it', async () => {
  const letter = readFileSync(join(__dirname, '../local-platform/samples/Letter.docx'), 'base64');
  const page = await buildOfficeViewerHtml('text', letter, 'Letter.docx');
  const script = page.match(/<script nonce="[^"]+">(.*)<\/script>/s)?.[1] ?? '';
  const html = await new Promise((resolve, reject) => {
    const article = {
      set innerHTML(converted: string) {
        resolve(converted);
      },
      querySelectorAll: () => [],
    };
    const document = { querySelector: () => article };
    const parent = { postMessage: reject };
    runInNewContext(script, { document, parent, addEventListener() {}, atob, setTimeout, TextDecoder });
  });
  expect(html).toContain('<li>Turn the beds and take out the stones.</li>');
});
