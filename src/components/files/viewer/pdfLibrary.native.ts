import type { PdfLibrary } from './pdfPage';

export async function loadPdfLibrary(): Promise<PdfLibrary> {
  const [main, worker] = await Promise.all([
    import('pdfjs-dist/legacy/build/pdf.min.mjs'),
    import('pdfjs-dist/legacy/build/pdf.worker.min.mjs'),
  ]);
  return { main: main.default, worker: worker.default };
}
