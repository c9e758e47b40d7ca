/** A file on the machine of a conversation, and what git says has changed in it. */
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { decodeFilePath } from '@/components/tools/filePathParam';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { Modal } from '@/modal';
import { sessionIsOnThisMachine } from '@/sync/ops/sessionLifecycle';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { revokeImageBlobUrl } from '@/utils/fileStream/fetchImageToBlobUrl';
import { absoluteLocalPath } from '@/utils/fileStream/localFilePath';
import { isConnectionFailure } from '@/utils/loadError';
import { FilePreviewPage } from '../FilePreviewPage';
import { fileCardName } from '../fileCardText';
import { StreamedFilePreview } from '../stream/StreamedFilePreview';
import { useFileCacheGeneration } from '../useFileCacheGeneration';
import { DiffDisplay } from './DiffDisplay';
import { loadFileDiff, loadSessionFile } from './loadSessionFile';
import { LocalFileButtons, SaveFileButton } from './SessionFileActions';
import { SessionFileContent } from './SessionFileContent';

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
  const { localPath, file, diff, reload } = useSessionFile(sessionId, path);
  const [view, setView] = useState<'diff' | 'file'>('diff');
  const changes = diff.data;
  // Of a file that is gone, the changes are all there is to see.
  const error = diff.loading || changes ? null : file.error;
  // A path may hold the words of a failed connection.
  const isUnreached = !!error && isConnectionFailure(failureText(error).replaceAll(path, ''));
  const failure = error && !isUnreached ? failureText(error) : null;
  const imageUri = file.data?.kind === 'image' ? file.data.uri : null;
  // Frees the browser's memory.
  useEffect(() => () => revokeImageBlobUrl(imageUri), [imageUri]);
  useEffect(() => {
    if (failure) Modal.alert(t('common.error'), failure);
  }, [failure]);

  const content = (): ReactNode => {
    if (isUnreached) return <LoadErrorState error={error} onRetry={reload} />;
    if (failure) {
      return (
        <CenteredNotice icon="alert-circle-outline" hint={failure}>
          {path !== '' && (
            <Button label={t('common.retry')} variant="secondary" size="compact" action={reload} />
          )}
        </CenteredNotice>
      );
    }
    if (changes && (file.error || (file.data?.kind === 'text' && view === 'diff'))) {
      return <DiffDisplay diffContent={changes} />;
    }
    if (!file.data) return <CenteredNotice hint={t('files.loadingFile', { fileName: name })} />;
    if (file.data.kind === 'external') {
      return (
        <CenteredNotice
          icon="document-outline"
          hint={t('files.openExternallyHint')}
          testID="file-open-external"
        >
          {localPath && (
            <View style={styles.actions}>
              <LocalFileButtons path={localPath} />
            </View>
          )}
        </CenteredNotice>
      );
    }
    const place = { sessionId, path, pushRoute };
    return file.data.kind === 'streamed' ? (
      <StreamedFilePreview {...place} previewKind={file.data.previewKind} />
    ) : (
      <SessionFileContent {...place} content={file.data} />
    );
  };

  const kind = failure ? 'failed' : file.data?.kind;
  const hasActions = kind && kind !== 'streamed' && kind !== 'external';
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
  const account = useFileCacheGeneration();
  const folder = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.path);
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  // Before that, nothing is known of the machine. Without a connection, only a remembered session tells it.
  const isReady = useIsDataReady() || machineId !== undefined;
  const place = useKeyedLoad(isReady ? [account, sessionId] : null, () => sessionIsOnThisMachine(sessionId));
  const localPath = place.data ? absoluteLocalPath(path, folder) : null;
  const key = place.data === undefined ? null : [account, sessionId, path];
  const file = useKeyedLoad(
    key,
    (_key, { signal }) => loadSessionFile({ sessionId, path, localPath }, signal),
    // A body that stops has a deadline of its own.
    { deadlineMs: null, isLasting: true },
  );
  const diff = useKeyedLoad(key, () => loadFileDiff({ sessionId, path, localPath }), { isLasting: true });
  const reload = () => Promise.all([file.reload(), diff.reload()]);
  return { localPath, file, diff, reload };
}

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: ui.space[2] },
  choice: {
    flexDirection: 'row',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
  },
});
