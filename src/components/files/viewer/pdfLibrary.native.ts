import { readLargeText } from '@/platform/largeText';
import type { PdfLibrary } from './pdfPage';

export async function loadPdfLibrary(): Promise<PdfLibrary> {
  const [main, worker] = await Promise.all([readLargeText('pdf'), readLargeText('pdfWorker')]);
  return { main, worker };
}
