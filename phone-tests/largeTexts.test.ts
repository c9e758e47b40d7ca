/** What phones read from files of the app works as it does in browsers, where it is part of the code. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { runInNewContext } from 'node:vm';
import { expect, test } from '@jest/globals';
import { loadPdfLibrary } from '@/components/files/viewer/pdfLibrary';
import { buildPdfPage } from '@/components/files/viewer/pdfPage';
import { importMaterialIcons } from '@/components/ui/icons/importMaterialIcons';
import { buildOfficeViewerHtml } from '@/files/office/officeViewer';

test('a PDF gets its viewer, also when two are opened at the same time', async () => {
  for (const library of await Promise.all([loadPdfLibrary(), loadPdfLibrary()])) {
    expect(buildPdfPage(library)).toMatch(/globalThis\.pdfjs=\{[^}]*getDocument:/);
  }
});

test('the icons that only plugins name have their shapes', async () => {
  expect((await importMaterialIcons()).mdiAccountBox).toMatch(/^M/);
});

test('the page of a text document converts it', async () => {
  const letter = readFileSync(join(__dirname, '../local-platform/samples/Letter.docx'), 'base64');
  const page = await buildOfficeViewerHtml('text', letter, 'Letter.docx', () => '');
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
