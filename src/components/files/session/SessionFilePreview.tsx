/** Previews a file on the machine of a conversation, and shows its changes in git. */
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { fileCardName } from '@/components/fileCards/fileCardText';
import { decodeFilePath } from '@/components/fileCards/filePathParam';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FileIcon } from '@/components/ui/FileIcon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { Text } from '@/components/ui/Text';
import { revokeImageBlobUrl } from '@/files/stream/fetchImageToBlobUrl';
import { absoluteLocalPath } from '@/files/stream/localFilePath';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { sessionIsOnThisMachine } from '@/sync/ops/sessionLifecycle';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { isConnectionFailure } from '@/utils/loadError';
import { revealHidden } from '@/utils/revealHidden';
import { FilePreviewPage } from '../FilePreviewPage';
import { StreamedFilePreview } from '../stream/StreamedFilePreview';
import { useFileCacheGeneration } from '../useFileCacheGeneration';
import { DiffDisplay } from './DiffDisplay';
import { loadFileDiff } from './loadFileDiff';
import { isTooLargeToDownload, loadSessionFile, mayHoldText, mayLoadLater } from './loadSessionFile';
import { LocalFileButtons, OpenElsewhereButtons, SaveFileButton } from './SessionFileActions';
import { SessionFileContent } from './SessionFileContent';

export type SessionFilePreviewProps = {
  sessionId: string;
  /** From `encodePathParam`. */
  encodedPath: string;
  /** The file was chosen from the staged changes. */
  isStaged?: boolean;
  /** Opens links within the document. */
  pushRoute: (href: string) => void;
};

export function SessionFilePreview({
  sessionId,
  encodedPath,
  isStaged = false,
  pushRoute,
}: SessionFilePreviewProps) {
  const path = pathOf(encodedPath);
  const name = fileCardName(path);
  const { localPath, file, diff, reload } = useSessionFile(sessionId, path, isStaged);
  const [view, setView] = useState<'diff' | 'file'>('diff');
  const changes = diff.data;
  // For a deleted file, the changes are all there is to see.
  const error = diff.loading || changes ? null : file.error;
  const isUnreached = !!error && isConnectionFailure(error);
  const failure = isUnreached ? null : error;
  const imageUri = file.data?.kind === 'image' ? file.data.uri : null;
  // Frees the browser's memory.
  useEffect(() => () => revokeImageBlobUrl(imageUri), [imageUri]);

  const content = (): ReactNode => {
    if (isUnreached) return <LoadErrorState error={error} onRetry={reload} />;
    if (failure) {
      return (
        <CenteredNotice icon={null} hint={failureText(failure)}>
          {path !== '' && mayLoadLater(failure) && (
            <Button label={t('common.retry')} variant="secondary" size="compact" action={reload} />
          )}
        </CenteredNotice>
      );
    }
    if (changes && (file.error || (file.data?.kind === 'text' && view === 'diff'))) {
      return <DiffDisplay diffContent={changes} />;
    }
    if (!file.data) return <CenteredNotice hint={t('files.loadingFile', { fileName: revealHidden(name) })} />;
    if (file.data.kind === 'external') {
      return (
        <View style={styles.external} testID="file-open-external">
          <FileIcon fileName={name} size={48} />
          <Text style={styles.hint}>{t('files.openExternallyHint')}</Text>
          {localPath && (
            <View style={styles.actions}>
              <OpenElsewhereButtons path={localPath} />
            </View>
          )}
        </View>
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
  const canSave = kind !== 'folder' && !isTooLargeToDownload(failure);
  const hasActions = kind && kind !== 'streamed' && (localPath || canSave);
  return (
    <FilePreviewPage
      name={name}
      isFolder={kind === 'folder'}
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
          {view === 'diff' && (
            <ChoicePill label={t('files.file')} selected={false} onPress={() => setView('file')} />
          )}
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

function useSessionFile(sessionId: string, path: string, isStaged: boolean) {
  const account = useFileCacheGeneration();
  const folder = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.path);
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  // The machine is known once the app's data has loaded, or at once if the session was cached.
  const isReady = useIsDataReady() || machineId !== undefined;
  const place = useKeyedLoad(isReady ? [account, sessionId] : null, () => sessionIsOnThisMachine(sessionId));
  const localPath = place.data ? absoluteLocalPath(path, folder) : null;
  const key = place.data === undefined ? null : [account, sessionId, path];
  const file = useKeyedLoad(
    key,
    (_key, { signal }) => loadSessionFile({ sessionId, path, localPath }, signal),
    // Reading the body has a deadline of its own, which only ends a transfer that stalls.
    { deadlineMs: null, isLasting: true },
  );
  // For a file that is no text, git shows nothing readable but its deletion.
  const isMissing = file.error !== null && !isConnectionFailure(file.error);
  const diffKey = isMissing || mayHoldText(path) ? key : null;
  const diff = useKeyedLoad(diffKey, () => loadFileDiff({ sessionId, path, localPath, isStaged }), {
    isLasting: true,
  });
  const reload = () => Promise.all([file.reload(), diff.reload()]);
  return { localPath, file, diff, reload };
}

const styles = StyleSheet.create((theme) => ({
  external: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    padding: ui.space[6],
  },
  hint: {
    ...ui.type.secondary,
    maxWidth: ui.content.dialog,
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: ui.space[2] },
  choice: {
    flexDirection: 'row',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
  },
}));
