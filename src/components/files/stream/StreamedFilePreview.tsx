/** Previews a file of another machine on a phone, which loads it through the file cache. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { fileCardName } from '@/components/fileCards/fileCardText';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { PercentBar } from '@/components/ui/PercentBar';
import { Text } from '@/components/ui/Text';
import { showToast } from '@/components/ui/toast/toast';
import type { FilePreviewKind } from '@/files/stream/planFileFetch';
import { runAction } from '@/hooks/useAction';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { useKeyedInstance } from '@/loading/useKeyedInstance';
import { mobileDownloadAllowed } from '@/sync/cache/fileCache';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { isConnectionFailure } from '@/utils/loadError';
import { mimeForLocalPath } from '@/utils/mimeForLocalPath';
import { saveUriFile } from '@/utils/saveFile';
import { SessionFileContent } from '../session/SessionFileContent';
import { useFileCacheGeneration } from '../useFileCacheGeneration';
import { NativeFilePreview } from '../viewer/NativeFilePreview';
import {
  isIncomplete,
  isPlayed,
  isWholeCopy,
  MOBILE_LIMIT_MB,
  percentCached,
  type StreamedFileState,
  streamedStatusText,
  UNKNOWN_FILE,
} from './streamedFileState';
import { type StreamedLoad, startStreamedLoad } from './streamedLoad';

export type StreamedFilePreviewProps = {
  sessionId: string;
  /** The path on the file's machine. */
  path: string;
  /**
   * It settles the wording of the status, whether the file goes to a player, and whether a failed
   * load restarts by itself.
   */
  previewKind: FilePreviewKind;
  /** Opens links within the document. */
  pushRoute: (href: string) => void;
};

/** It fills its parent. */
export function StreamedFilePreview({ sessionId, path, previewKind, pushRoute }: StreamedFilePreviewProps) {
  // `load` is a ref, so the callbacks below reach the load that is current when they are called,
  // not the one from the render. It is null until the first effect has run, which `saving` and the
  // optional call in `onPlayerError` allow for.
  const { state, load, retry } = useStreamedFile(sessionId, path, previewKind);
  // Rounded down, so the bar, which shows only while bytes are missing, never reads 100: 999 of
  // 1000 bytes give 99. Without progress it is 0.
  const percent = percentCached(state);
  return (
    <View style={styles.preview} testID="streamed-file-preview">
      <View style={styles.toolbar}>
        <Text numberOfLines={2} style={styles.status} testID="streamed-file-status">
          {streamedStatusText(state, previewKind)}
        </Text>
        <DownloadButton state={state} action={() => saving(load.current, ({ download }) => download())} />
        <ShareButton
          state={state}
          action={() => saving(load.current, (current) => shareFile(current, path))}
        />
      </View>
      {isIncomplete(state) && (
        <PercentBar percent={percent} label={t('files.streamDownloading', { percent })} style={styles.bar} />
      )}
      <Shown
        state={state}
        sessionId={sessionId}
        path={path}
        previewKind={previewKind}
        pushRoute={pushRoute}
        onPlayerError={() => load.current?.failPlayer()}
        onRetry={retry}
      />
    </View>
  );
}

/** Each load has a state of its own: another file, another account and another try begin anew. */
function useStreamedFile(sessionId: string, path: string, kind: FilePreviewKind) {
  const account = useFileCacheGeneration();
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  // The number only serves to make the key differ from the one before.
  const [tries, setTries] = useState(1);
  // `kind` is not part of the key, so a change of it alone starts no new load.
  const key = [account, machineId, sessionId, path, tries];
  // A new key brings a new store that starts from `UNKNOWN_FILE`. Nothing of the previous file
  // stays on screen, and whatever an old load still writes goes to a store that this view no
  // longer reads.
  const store = useKeyedInstance(key, () => createStore<StreamedFileState>(() => UNKNOWN_FILE));
  const load = useRef<StreamedLoad | null>(null);
  // An effect event sees the values of the latest render without making them dependencies. The
  // effect can then depend on the store alone, and a new `mimeType` or `kind` doesn't restart a
  // running load.
  const start = useEffectEvent((into: typeof store) =>
    startStreamedLoad({ machineId, sessionId, path, kind, mimeType: mimeOf(path) }, into),
  );
  // React runs the cleanup of the old store before it starts the load for the new one, so this
  // view has one running load at a time. After unmounting, the ref still holds the stopped load,
  // which is why `saving` asks `isAlive`.
  useEffect(() => {
    const started = start(store);
    load.current = started;
    // `stop` is passed on without its object, so it must work without `this`.
    return started.stop;
  }, [store]);
  // Two calls within one render set the same number, such as 2 after 1, and so start one new load,
  // not two.
  const retry = () => setTries(tries + 1);
  // The state is read from the store at the time of the call. Only `failure` counts here: after
  // `playerFailed`, the person has to press the button.
  useMachineReturn(machineId, () => {
    // A video would begin to play when nobody expects it.
    if (store.getState().failure && !isPlayed(kind)) retry();
  });
  return { state: useStore(store), load, retry };
}

type ShownProps = StreamedFilePreviewProps & {
  state: StreamedFileState;
  onPlayerError: () => void;
  onRetry: () => void;
};

/**
 * The order of the checks decides what shows when several fields are set: a failure wins over
 * `preparing`, and both win over content that has already arrived.
 */
function Shown({ state, previewKind, onPlayerError, onRetry, ...place }: ShownProps) {
  const { failure, preparing, stat, tooLarge, playerFailed, source, content } = state;
  const name = fileCardName(place.path);
  // Shared by the notice for a failed load and the one for a failed player. Either way it starts a
  // new load with a fresh state.
  const retry = (
    <Button
      label={t('files.videoRetry')}
      variant="secondary"
      size="compact"
      onPress={onRetry}
      testID="streamed-video-retry"
    />
  );

  if (failure) {
    // The message of a connection error means little to a person.
    if (isConnectionFailure(failure)) return <LoadErrorState error={failure} onRetry={onRetry} />;
    return (
      <CenteredNotice icon="cloud-offline-outline" hint={failureText(failure)}>
        {retry}
      </CenteredNotice>
    );
  }
  if (preparing) return <CenteredNotice hint={t('files.streamPreparing')} />;
  if (content?.kind === 'binary' || tooLarge) {
    // False if the phone may download a file of this size. The filter below then drops it, so that
    // no blank line appears in the hint.
    const phoneLimit =
      !mobileDownloadAllowed(stat?.size) && t('files.fileTooLargeForMobile', { limitMb: MOBILE_LIMIT_MB });
    // If the file is both binary and too large, the size is what gets reported. The phone's limit
    // replaces the general message there, but is added as a second line for a binary file.
    const lines = tooLarge
      ? [phoneLimit || t('files.fileTooLargeToPreview'), name]
      : [t('files.cannotDisplayBinary'), phoneLimit, name];
    return (
      <CenteredNotice
        icon={tooLarge ? 'alert-circle-outline' : null}
        title={tooLarge ? undefined : t('files.binaryFile')}
        hint={lines.filter(Boolean).join('\n')}
        testID={tooLarge || phoneLimit ? 'streamed-file-too-large' : undefined}
      />
    );
  }
  // Checked before the content, which may still be in the state and would put the failed player
  // back on screen.
  if (playerFailed) {
    return (
      <CenteredNotice
        icon="alert-circle-outline"
        title={t('files.videoPlaybackFailed')}
        hint={source?.kind === 'proxy' ? t('files.videoPlaybackFailedHint') : undefined}
        testID="streamed-video-error"
      >
        {retry}
      </CenteredNotice>
    );
  }
  // Besides missing content, this rules out the two kinds that carry nothing to display, so the
  // code below has a file, a text, an image or a folder.
  if (!content || content.kind === 'external' || content.kind === 'streamed') {
    return <CenteredNotice hint={t('files.streamDownloading', { percent: percentCached(state) })} />;
  }
  if (content.kind === 'native' && content.file.kind === 'audio') {
    // The audio player gets a box of fixed height instead of the whole remaining space.
    return (
      <View style={styles.audio}>
        <NativeFilePreview file={content.file} title={name} onError={onPlayerError} />
      </View>
    );
  }
  // `contentOf` turns an empty file of any type into empty text, which would look like a blank
  // page without this notice.
  const isEmpty = content.kind === 'text' && !content.text;
  return (
    <SessionFileContent
      {...place}
      content={isEmpty ? { ...content, text: t('files.emptyFile') } : content}
      onError={isPlayed(previewKind) ? onPlayerError : undefined}
    />
  );
}

type ToolbarButtonProps = { state: StreamedFileState; action: () => Promise<unknown> };

function DownloadButton({ state, action }: ToolbarButtonProps) {
  const { colors } = useUnistyles().theme;
  // A complete copy leaves nothing to download. A source of kind `cache` without any progress
  // counts as complete too.
  if (isWholeCopy(state)) return null;
  // With 30 of 120 bytes cached, the label says 25 percent. Until there is a count to show, the
  // button shows that it is loading instead.
  const isCounting = isDownloadCounting(state);
  return (
    <Button
      label={
        isCounting ? t('files.streamDownloading', { percent: percentCached(state) }) : t('common.download')
      }
      leading={<Icon name="download-outline" size={16} color={colors.text} />}
      variant="secondary"
      size="compact"
      loading={state.downloading && !isCounting}
      disabled={!mobileDownloadAllowed(state.stat?.size)}
      action={action}
      testID="streamed-file-download"
    />
  );
}

/**
 * Unlike the download button, it stays when the copy is complete. It is disabled during a
 * download.
 */
function ShareButton({ state, action }: ToolbarButtonProps) {
  const { colors } = useUnistyles().theme;
  return (
    <Button
      label={t('files.shareFile')}
      leading={<Icon name="share-outline" size={16} color={colors.text} />}
      variant="secondary"
      size="compact"
      disabled={state.downloading || !mobileDownloadAllowed(state.stat?.size)}
      action={action}
      testID="streamed-file-share"
    />
  );
}

function isDownloadCounting(state: StreamedFileState): boolean {
  // Both are needed, because progress can be incomplete while `downloading` is false, and the
  // button should then still offer the download.
  return state.downloading && isIncomplete(state);
}

/**
 * `copy` has to resolve first, as its result is the address that gets shared. `isAlive` goes along
 * so that the saving can tell whether this load still runs.
 */
async function shareFile(load: StreamedLoad, path: string): Promise<void> {
  const shared = await saveUriFile({
    uri: await load.copy(),
    fileName: fileCardName(path),
    mimeType: mimeOf(path),
    isActive: load.isAlive,
  });
  // The failure comes back as a result. Throwing it takes it to `onFailure` in `saving`, which
  // shows the toast.
  if (!shared.ok) throw new Error(shared.message);
}

/**
 * The load is fixed at the moment of the press. If a retry replaces it meanwhile, `isAlive` still
 * asks about the load that the action began with. Before the first effect there is no load, and
 * the press does nothing.
 */
async function saving(load: StreamedLoad | null, save: (load: StreamedLoad) => Promise<void>): Promise<void> {
  if (!load) return;
  const onFailure = (error: unknown) => {
    // A download that ended because the page was closed is no failure.
    if (load.isAlive()) {
      showToast({ type: 'error', title: t('common.saveFailed'), message: failureText(error) });
    }
  };
  await runAction(() => save(load), { onFailure });
}

function mimeOf(path: string): string {
  // `||` also replaces an empty type. The load and the share both use this function, so they name
  // the same type for a file.
  return mimeForLocalPath(path) || 'application/octet-stream';
}

const styles = StyleSheet.create((theme) => ({
  preview: { flex: 1, minHeight: 0 },
  toolbar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
  },
  status: { ...ui.type.caption, flex: 1, color: theme.colors.textSecondary },
  bar: { height: 3, borderRadius: 0 },
  audio: { height: 120 },
}));
