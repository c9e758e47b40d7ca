import { shownFileName } from '@/sync/attachments/fileNames';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { errorText } from '@/utils/errorText';
import { fileExtension } from '@/utils/filePreview';
import { frontendLog } from '@/utils/tauri';
import type { NativeFile } from './NativeFilePreview';

/** Converts an office document to an HTML page. Throws for one that can't be read, with a text for the user. */
export async function openOfficeFile(path: string, base64: string): Promise<NativeFile> {
  const { buildOfficeViewerHtml, officeKindForExtension } = await import('@/files/office/officeViewer');
  const kind = officeKindForExtension(fileExtension(path));
  if (!kind) throw new Error(`No viewer for ${path}`);
  const endsAt = (place: string) => t('files.previewEndsAt', { place });
  const html = await buildOfficeViewerHtml(kind, base64, shownFileName(path), endsAt).catch(
    (error: unknown) => {
      frontendLog(`[openOfficeFile] ${errorText(error)}`, 'warn');
      throw new PresentationFailure('files.cannotDisplayBinary');
    },
  );
  return { kind: 'page', html };
}
