/** The texts of the library that draws PDFs. A browser fetches them from the addresses that the build gave them. */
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
