import { fileExtension } from '@/utils/filePreview';
import type { NativeFile } from './NativeFilePreview';

/** Converts an office document to an HTML page. Throws for one that can't be read. */
export async function openOfficeFile(path: string, base64: string): Promise<NativeFile> {
  const { buildOfficeViewerHtml, officeKindForExtension } = await import('@/files/office/officeViewer');
  const kind = officeKindForExtension(fileExtension(path));
  if (!kind) throw new Error(`No viewer for ${path}`);
  return { kind: 'page', html: await buildOfficeViewerHtml(kind, base64, path.split('/').at(-1) ?? path) };
}
