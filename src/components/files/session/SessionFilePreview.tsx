/** A file on the machine of a conversation, and what git says has changed in it. */
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SandboxedHtmlFrame } from '@/components/generativeUi/sandbox/SandboxedHtmlFrame';
import { decodeFilePath } from '@/components/tools/filePathParam';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { Modal } from '@/modal';
import { fileCacheGeneration, onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { sessionIsOnThisMachine } from '@/sync/ops/sessionLifecycle';
import { submitAsUser } from '@/sync/outbox/submitAsUser';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { revokeImageBlobUrl } from '@/utils/fileStream/fetchImageToBlobUrl';
import { absoluteLocalPath } from '@/utils/fileStream/localFilePath';
import { mimeForLocalPath } from '@/utils/mimeForLocalPath';
import { FilePreviewPage } from '../FilePreviewPage';
import { fileCardName } from '../fileCardText';
import { MeasuredArea } from '../MeasuredArea';
import { openDocumentLink } from '../openDocumentLink';
import { PreviewInlineImage } from '../PreviewInlineImage';
import { StreamedFilePreview } from '../stream/StreamedFilePreview';
import { FileTextPreview } from '../text/FileTextPreview';
import { NativeFilePreview } from '../viewer/NativeFilePreview';
import { DiffDisplay } from './DiffDisplay';
import { loadFileDiff, loadSessionFile, type SessionFile } from './loadSessionFile';
import { LocalFileButtons, SaveFileButton } from './SessionFileActions';

export type SessionFilePreviewProps = {
  sessionId: string;
  /** From `encodePathParam`. */
  encodedPath: string;
  /** For links within the document. */
  pushRoute: (href: string) => void;
};

export function SessionFilePreview({ sessionId, encodedPath, pushRoute }: SessionFilePreviewProps) {
  const path = pathOf(encodedPath);
  const name = fileCardName(path);
  const { localPath, file, diff } = useSessionFile(sessionId, path);
  const [view, setView] = useState<'diff' | 'file'>('diff');
  const changes = diff.data;
  // Of a file that is gone, the changes are all there is to see.
  const failure = file.error && !diff.loading && !changes ? failureText(file.error) : null;
  useEffect(() => {
    if (failure) Modal.alert(t('common.error'), failure);
  }, [failure]);

  const content = (): ReactNode => {
    if (failure) return <CenteredNotice icon="alert-circle-outline" hint={failure} />;
    if (changes && (file.error || (file.data?.kind === 'text' && view === 'diff'))) {
      return <DiffDisplay diffContent={changes} />;
    }
    if (!file.data) return <CenteredNotice hint={t('files.loadingFile', { fileName: name })} />;
    return <FileContent file={file.data} sessionId={sessionId} path={path} pushRoute={pushRoute} />;
  };

  // A streamed file has actions of its own.
  const hasActions = failure !== null || (!!file.data && file.data.kind !== 'streamed');
  return (
    <FilePreviewPage
      name={name}
      actions={
        hasActions &&
        (localPath ? (
          <LocalFileButtons path={localPath} />
        ) : (
          <SaveFileButton sessionId={sessionId} path={path} base64={file.data?.base64} />
        ))
      }
    >
      {changes && file.data?.kind === 'text' && (
        <View style={styles.choice}>
          <ChoicePill label={t('files.diff')} selected={view === 'diff'} onPress={() => setView('diff')} />
          <ChoicePill label={t('files.file')} selected={view === 'file'} onPress={() => setView('file')} />
        </View>
      )}
      {content()}
    </FilePreviewPage>
  );
}

/** Empty for a link that can't be read. */
function pathOf(encodedPath: string): string {
  try {
    return decodeFilePath(encodedPath);
  } catch {
    return '';
  }
}

function useSessionFile(sessionId: string, path: string) {
  // With the account its files go.
  const account = useSyncExternalStore(
    onFileCacheScopeInvalidation,
    fileCacheGeneration,
    fileCacheGeneration,
  );
  const folder = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.path);
  // Before that, nothing is known of the machine.
  const isReady = useIsDataReady();
  const place = useKeyedLoad(isReady ? [account, sessionId] : null, () => sessionIsOnThisMachine(sessionId));
  const localPath = place.data ? absoluteLocalPath(path, folder) : null;
  const key = place.data === undefined ? null : [account, sessionId, path];
  const file = useKeyedLoad(
    key,
    (_key, { signal }) => loadSessionFile({ sessionId, path, localPath }, signal),
    // A body that stops has a deadline of its own.
    { deadlineMs: null },
  );
  const diff = useKeyedLoad(key, () => loadFileDiff({ sessionId, path, localPath }));
  return { localPath, file, diff };
}

type FileContentProps = Omit<SessionFilePreviewProps, 'encodedPath'> & { file: SessionFile; path: string };

function FileContent({ file, sessionId, path, pushRoute }: FileContentProps) {
  const name = fileCardName(path);
  const follow = (href: string) => {
    // A link that leads nowhere does nothing.
    openDocumentLink(href, { sessionId, path, pushRoute }).catch(() => {});
  };
  switch (file.kind) {
    case 'text':
    case 'html':
      if (!file.text) return <CenteredNotice icon="document-outline" hint={t('files.fileEmpty')} />;
      if (file.kind === 'text') return <FileTextPreview text={file.text} path={path} onLink={follow} />;
      return (
        <MeasuredArea>
          {(height) => (
            <SandboxedHtmlFrame
              mode="page"
              height={height}
              title={name}
              source={file.text}
              submitSource={{ kind: 'file', path, sessionId }}
              deliver={(text) => submitAsUser(sessionId, text)}
              testID="file-html"
            />
          )}
        </MeasuredArea>
      );
    case 'image':
      return <ReleasedImage uri={file.uri} />;
    case 'native':
      return <NativeFilePreview file={file.file} title={name} onLink={follow} />;
    case 'binary':
      return <CenteredNotice icon="document-outline" hint={t('files.cannotDisplayBinary')} />;
    case 'external':
      return (
        <CenteredNotice
          icon="document-outline"
          hint={t('files.openExternallyHint')}
          testID="file-open-external"
        />
      );
    case 'streamed':
      return (
        <StreamedFilePreview
          sessionId={sessionId}
          filePath={path}
          fileName={name}
          previewKind={file.previewKind}
          mimeType={mimeForLocalPath(path) || 'application/octet-stream'}
        />
      );
  }
}

/** Frees the browser's memory when it goes. */
function ReleasedImage({ uri }: { uri: string }) {
  useEffect(() => {
    if (uri.startsWith('blob:')) return () => revokeImageBlobUrl(uri);
  }, [uri]);
  return <PreviewInlineImage uri={uri} />;
}

const styles = StyleSheet.create({
  choice: {
    flexDirection: 'row',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
  },
});
