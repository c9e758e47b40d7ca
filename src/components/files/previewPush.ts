/**
 * Opens a file's preview.
 * STAND-IN: the app has no preview screen yet. The system's browser opens an attachment; of a file on a computer a dialog
 * tells where it lies, and offers its path.
 */
import { getTempData } from '@/components/markdown/tempData';
import { getFileDownloadUrl } from '@/components/media/fileDownloadUrls';
import { Modal } from '@/modal';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { fileCardName } from './fileCardText';
import { copyPath } from './localFileMenu';
import { groupAttachmentUrl } from './previewGroups';
import { attachmentOfHref, filePathOfHref } from './previewRoutes';

export function usePreviewPush(): (href: string) => void {
  return openPreview;
}

function openPreview(href: string): void {
  const attachment = attachmentOfHref(href);
  if (!attachment) tellWhereItLies(filePathOfHref(href));
  else openAttachment(attachment).catch((error) => Modal.alert(attachment.name, failureText(error)));
}

async function openAttachment({ fileId, sourceKey }: { fileId?: string; sourceKey?: string }): Promise<void> {
  const held = sourceKey && (getTempData(sourceKey) ?? groupAttachmentUrl(sourceKey));
  await openExternalUrl(fileId ? (await getFileDownloadUrl(fileId)).url : String(held));
}

function tellWhereItLies(path: string): void {
  Modal.alert(fileCardName(path), t('files.noPreview', { path }), [
    { text: t('modals.close'), style: 'cancel' },
    { text: t('contextMenu.copyPath'), onPress: () => copyPath(path) },
  ]);
}
