/**
 * Loads the source of the library that renders PDFs. In a browser, it is fetched from the URLs that the build has
 * assigned.
 */
import type { PdfLibrary } from './pdfPage';

export async function loadPdfLibrary(): Promise<PdfLibrary> {
  const modules = await Promise.all([
    import('pdfjs-dist/legacy/build/pdf.min.mjs'),
    import('pdfjs-dist/legacy/build/pdf.worker.min.mjs'),
  ]);
  const [main = '', worker = ''] = await Promise.all(modules.map((module) => textAt(module.default)));
  return { main, worker };
}

async function textAt(address: string): Promise<string> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`No PDF library: ${response.status}`);
  return response.text();
}
