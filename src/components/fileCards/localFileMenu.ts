/** The context menu of a file: its preview, and the actions that the file's device supports. */
import type { ContextMenuEntry, ContextMenuItem } from '@/components/ui/menu/contextMenu';
import { showToast } from '@/components/ui/toast/toast';
import { Modal } from '@/modal';
import { isProgramFile, type LocalFileActions } from '@/platform/localFileActions';
import { logArtifactOpen, type OpenWithApplication } from '@/platform/openWith';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { errorText, failureText } from '@/utils/errorText';
import { isLinuxOS, isWindowsOS } from '@/utils/tauri';

/**
 * The menu passes `target` on unchanged to the actions, to the preview and to the log.
 */
export type LocalFile = {
  target: string;
  onPreview: (path: string) => void;
  /** The applications that can open the file, as far as they are known. */
  applications: readonly OpenWithApplication[];
};

/**
 * The kind of `actions` picks the shape of the menu: the preview alone, a flat list for Android,
 * or the desktop list with a submenu of applications.
 */
export function buildLocalFileMenuEntries(file: LocalFile, actions: LocalFileActions): ContextMenuEntry[] {
  const { target, onPreview, applications } = file;
  const preview = item('norvo-preview', t('contextMenu.previewInNorvo'), 'eye-outline', () =>
    onPreview(target),
  );
  if (actions.kind === 'none') return [preview];

  // A failed copy has already been reported by `copyPath`, so this adds just the message of
  // success, and that on Android alone.
  const copy = item('copy-path', t('contextMenu.copyPath'), 'copy-outline', async () => {
    const isCopied = await copyPath(target);
    if (isCopied && actions.kind === 'android') showToast({ title: t('contextMenu.pathCopied') });
  });
  // A failure here raises no alert: it is logged as a warning and the preview opens instead, so
  // the user still gets to see the file.
  const openDefault = () =>
    actions.openDefault(target).catch((error: unknown) => {
      logArtifactOpen(`open default failed target=${target}: ${errorText(error)}`, 'warn');
      onPreview(target);
    });
  // Wraps an action as a menu handler. Nothing runs until the entry is chosen, and a rejection
  // then ends in the log and an alert that names the file. `run` must return a promise, since the
  // failure is caught on that.
  const reporting = (action: string, run: () => Promise<unknown>) => () =>
    run().catch((error: unknown) => {
      logArtifactOpen(`${action} failed target=${target}: ${errorText(error)}`, 'error');
      Modal.alert(t('i18nSession.openFailed'), `${failureText(error)}\n\n${target}`);
    });
  const otherApplication = t('contextMenu.openWithOtherApplication');

  if (actions.kind === 'android') {
    const share = reporting('share', () => actions.share(target));
    // The toast belongs to the wrapped action: it waits for the name under which the file was
    // saved, and a failed save skips it and shows the alert.
    const save = reporting('save to downloads', async () => {
      const name = await actions.saveToDownloads(target);
      showToast({ title: t('contextMenu.savedToDownloads', { name }) });
    });
    return [
      preview,
      item('open-with', otherApplication, 'apps-outline', openDefault),
      item('share', t('contextMenu.share'), 'share-outline', share),
      item('save-downloads', t('contextMenu.saveToDownloads'), 'download-outline', save),
      copy,
    ];
  }

  // Keys come from the path, so two applications with the same name stay apart.
  const items = applications.map((application) => ({
    key: `open-with-${application.path}`,
    label: application.name,
    onSelect: reporting('open with', () => actions.openWithApplication(target, application)),
  }));
  const openWith = {
    type: 'submenu',
    key: 'open-with',
    label: otherApplication,
    icon: 'apps-outline',
    items,
  } as const;
  const reveal = reporting('reveal', () => actions.reveal(target));
  const open = item('default-app', t('contextMenu.openWithDefaultApplication'), 'open-outline', openDefault);
  // A program file gets no entry for the default application, and an empty list of applications
  // gets no submenu. A program file with no known applications thus has preview, separator, reveal
  // and copy.
  return [
    ...(isProgramFile(target) ? [] : [open]),
    preview,
    ...(items.length > 0 ? [openWith] : []),
    { type: 'separator', key: 'sep-reveal' },
    item('reveal', revealInFileManagerLabel(), 'folder-open-outline', reveal),
    copy,
  ];
}

/**
 * Finder is the fallback for whatever is neither Windows nor Linux.
 */
export function revealInFileManagerLabel(): string {
  if (isWindowsOS()) return t('contextMenu.revealInExplorer');
  return isLinuxOS() ? t('contextMenu.revealInFileManager') : t('contextMenu.revealInFinder');
}

/**
 * Shows the error itself and returns false, so callers need to handle success alone.
 */
export async function copyPath(path: string): Promise<boolean> {
  const isCopied = (await copyTextToClipboard(path)) === 'copied';
  if (!isCopied) showToast({ type: 'error', title: t('common.copyFailed') });
  return isCopied;
}

function item(
  key: string,
  label: string,
  icon: ContextMenuItem['icon'],
  onSelect: () => unknown,
): ContextMenuItem {
  return { key, label, icon, onSelect };
}
