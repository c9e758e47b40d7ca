/** The app has no preview screen yet. In its place a dialog says so, tells where the file lies and offers its path. */
import { Modal } from '@/modal';
import { t } from '@/text';
import { fileCardName } from './fileCardText';
import { copyPath } from './localFileMenu';
import { filePathOfHref } from './previewRoutes';

export function usePreviewPush(): (href: string) => void {
  return tellWhereItLies;
}

function tellWhereItLies(href: string): void {
  const path = filePathOfHref(href);
  Modal.alert(fileCardName(path), t('files.noPreview', { path }), [
    { text: t('modals.close'), style: 'cancel' },
    { text: t('contextMenu.copyPath'), onPress: () => copyPath(path) },
  ]);
}
