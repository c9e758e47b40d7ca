/** Turns an office document into a page that shows it. The readers of each kind load when they are first needed. */

import { decodeBase64 } from '@/encryption/base64';
import type { Sheet } from './sheets';

export type OfficeKind = 'text' | 'sheet' | 'slides';

/** As many characters of Base64 as it takes to recognise the format. */
const HEAD_CHARS = 16;

const KINDS = new Map<string, OfficeKind>([
  ['docx', 'text'],
  ['xlsx', 'sheet'],
  ['xls', 'sheet'],
  ['pptx', 'slides'],
]);

export function officeKindForExtension(extension: string): OfficeKind | undefined {
  return KINDS.get(extension.toLowerCase());
}

/**
 * Rejects when the file is no such document, or unpacks to more than a device can hold. `endsAt` puts into words that the
 * page of a very large document ends at the given slide, sheet or cell.
 */
export async function buildOfficeViewerHtml(
  kind: OfficeKind,
  base64: string,
  fileName: string,
  endsAt: (place: string) => string,
): Promise<string> {
  const { officePage } = await import('./officePage');
  switch (kind) {
    case 'text': {
      const { docxBody, DOCX_STYLE } = await import('./docxBody');
      const { body, script } = await docxBody(await unpacked(base64));
      return officePage(fileName, body, DOCX_STYLE, script);
    }
    case 'sheet': {
      const { sheetsBody, SHEET_STYLE } = await import('./sheets');
      return officePage(fileName, sheetsBody(await sheetsOf(base64), endsAt), SHEET_STYLE);
    }
    case 'slides': {
      const { slidesBody, SLIDES_STYLE } = await import('./slidesBody');
      return officePage(fileName, slidesBody(await unpacked(base64), endsAt), SLIDES_STYLE);
    }
  }
}

async function unpacked(base64: string) {
  const { openOfficePackage } = await import('./officePackage');
  return openOfficePackage(base64);
}

/** Files of either format come with either extension. */
async function sheetsOf(base64: string): Promise<Sheet[]> {
  const { isCompoundFile } = await import('./compoundFile');
  if (isCompoundFile(decodeBase64(base64.slice(0, HEAD_CHARS)))) {
    const { xlsSheets } = await import('./xlsSheets');
    return xlsSheets(decodeBase64(base64));
  }
  const { xlsxSheets } = await import('./xlsxSheets');
  return xlsxSheets(await unpacked(base64));
}
