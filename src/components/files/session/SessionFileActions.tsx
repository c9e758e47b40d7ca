/** The buttons above a conversation's file: opening it elsewhere, sharing and saving it. */
import { useEffect, useRef } from 'react';
import { fileCardName } from '@/components/fileCards/fileCardText';
import { revealInFileManagerLabel } from '@/components/fileCards/localFileMenu';
import { downloadSessionFileBytes } from '@/components/media/sessionFileDownload';
import { Button, type ButtonProps } from '@/components/ui/Button';
import { showToast } from '@/components/ui/toast/toast';
import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { isProgramFile, type LocalFileActions, localFileActions } from '@/platform/localFileActions';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { mimeForLocalPath } from '@/utils/mimeForLocalPath';
import { saveBase64File } from '@/utils/saveFile';

type Actions<Kind extends LocalFileActions['kind']> = Extract<LocalFileActions, { kind: Kind }>;

/** The buttons for a file on this device. */
export function LocalFileButtons({ path }: { path: string }) {
  const actions = localFileActions();
  switch (actions.kind) {
    case 'desktop':
      return <DesktopButtons path={path} actions={actions} />;
    case 'android':
      return <AndroidButtons path={path} actions={actions} />;
    case 'none':
      return null;
  }
}

/** The buttons below a file that the app can't show. */
export function OpenElsewhereButtons({ path }: { path: string }) {
  const actions = localFileActions();
  return actions.kind === 'desktop' && <OpenAndReveal path={path} actions={actions} variant="primary" />;
}

type DesktopButtonsProps = { path: string; actions: Actions<'desktop'> };

function OpenAndReveal({ path, actions, variant }: DesktopButtonsProps & Pick<ButtonProps, 'variant'>) {
  return (
    <>
      {!isProgramFile(path) && (
        <FileButton
          label={t('files.openInDefaultApp')}
          variant={variant}
          action={() => actions.openDefault(path)}
          testID="file-open-default-app"
        />
      )}
      <FileButton
        label={revealInFileManagerLabel()}
        action={() => actions.reveal(path)}
        testID="file-reveal-in-folder"
      />
    </>
  );
}

function DesktopButtons({ path, actions }: DesktopButtonsProps) {
  const openWith = async () => {
    const applications = await actions.listApplications(path, 'file-preview');
    Modal.alert(t('contextMenu.openWithOtherApplication'), undefined, [
      ...applications.map((application) => ({
        text: application.name,
        onPress: () => void runAction(() => actions.openWithApplication(path, application)),
      })),
      { text: t('common.cancel'), style: 'cancel' as const },
    ]);
  };
  return (
    <>
      <OpenAndReveal path={path} actions={actions} />
      <FileButton
        label={t('contextMenu.openWithOtherApplication')}
        action={openWith}
        testID="file-open-with"
      />
    </>
  );
}

function AndroidButtons({ path, actions }: { path: string; actions: Actions<'android'> }) {
  const save = async () => {
    const name = await actions.saveToDownloads(path);
    showToast({ title: t('contextMenu.savedToDownloads', { name }) });
  };
  return (
    <>
      <FileButton
        label={t('contextMenu.openWithOtherApplication')}
        action={() => actions.openDefault(path)}
        testID="file-open-with-other-app"
      />
      <FileButton
        label={t('contextMenu.share')}
        action={() => actions.share(path)}
        testID="file-share-local"
      />
      <FileButton
        label={t('contextMenu.saveToDownloads')}
        action={() => reportingSave(save)}
        testID="file-save-downloads"
      />
    </>
  );
}

type FileToSave = {
  sessionId: string;
  path: string;
  /** The file's bytes, if the preview has loaded them already. */
  base64?: string;
};

/** The button for a file on another machine. */
export function SaveFileButton({ sessionId, path, base64 }: FileToSave) {
  const download = useRef<AbortController | null>(null);
  useEffect(() => () => download.current?.abort(), []);
  const save = async () => {
    const controller = new AbortController();
    download.current = controller;
    await saveSessionFile({ sessionId, path, base64 }, controller.signal);
  };
  return (
    <FileButton
      label={t('files.saveToFiles')}
      variant="primary"
      action={() => reportingSave(save)}
      testID="file-save"
    />
  );
}

async function saveSessionFile({ sessionId, path, base64 }: FileToSave, signal: AbortSignal): Promise<void> {
  try {
    const saved = await saveBase64File({
      base64: base64 ?? (await downloadSessionFileBytes(sessionId, path, { signal })),
      fileName: fileCardName(path),
      mimeType: mimeForLocalPath(path) || undefined,
    });
    if (!saved.ok) throw new Error(saved.message);
    showToast({ title: t('common.savedToDevice') });
  } catch (error) {
    // A download that ended because the page was closed is no failure.
    if (!signal.aborted) throw error;
  }
}

function FileButton({
  variant = 'secondary',
  ...props
}: Pick<ButtonProps, 'label' | 'variant' | 'action' | 'testID'>) {
  return <Button variant={variant} size="compact" {...props} />;
}

function reportingSave(save: () => Promise<void>): Promise<boolean> {
  return runAction(save, {
    onFailure: (error) =>
      showToast({ type: 'error', title: t('common.saveFailed'), message: failureText(error) }),
  });
}
