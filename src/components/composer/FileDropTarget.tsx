/**
 * Takes files that are dropped anywhere in the window, for the composer of the page in front. Browsers hand them over, the
 * desktop host tells their paths, and phones know no drops. While files are over the window, it covers its parent.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Platform, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { listenDesktopHost } from '@/platform/desktopHost';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { type DropDedupState, isDuplicateDropPaths } from './dropDedup';

type FileDropTargetProps = {
  onDropFiles: (files: readonly File[]) => void;
  onDropPaths: (paths: readonly string[]) => void;
};

export function FileDropTarget(props: FileDropTargetProps) {
  const isInFront = useIsFocused();
  return Platform.OS === 'web' && isInFront ? <WindowDropTarget {...props} /> : null;
}

function WindowDropTarget({ onDropFiles, onDropPaths }: FileDropTargetProps) {
  const { text } = useUnistyles().theme.colors;
  const [isOver, setOver] = useState(false);
  const lastDrop = useRef<DropDedupState>({ signature: '', at: -1 });

  const drag = useEffectEvent((event: DragEvent) => {
    if (!event.dataTransfer?.types.includes('Files')) return;
    // Else the browser would leave the app and open the file.
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
    setOver(true);
  });
  const leave = useEffectEvent(({ relatedTarget }: DragEvent) => {
    if (!relatedTarget) setOver(false);
  });
  const drop = useEffectEvent((event: DragEvent) => {
    setOver(false);
    const files = Array.from(event.dataTransfer?.files ?? []);
    if (files.length === 0) return;
    event.preventDefault();
    onDropFiles(files);
  });
  const dropPaths = useEffectEvent(({ paths }: { paths: readonly string[] }) => {
    setOver(false);
    if (paths.length > 0 && !isDuplicateDropPaths(lastDrop.current, paths)) onDropPaths(paths);
  });

  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    document.addEventListener('dragover', (event) => drag(event), { signal });
    document.addEventListener('dragleave', (event) => leave(event), { signal });
    document.addEventListener('drop', (event) => drop(event), { signal });
    const stops = [
      listenDesktopHost('tauri://drag-enter', () => setOver(true)),
      listenDesktopHost('tauri://drag-leave', () => setOver(false)),
      listenDesktopHost<{ paths: string[] }>('tauri://drag-drop', (dropped) => dropPaths(dropped)),
    ];
    return () => {
      listening.abort();
      for (const stop of stops) stop();
    };
  }, []);

  if (!isOver) return null;
  return (
    <View pointerEvents="none" style={styles.hint}>
      <Icon name="document-attach-outline" size={20} color={text} />
      <Text style={styles.words}>{t('i18nWobba.dropFiles')}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  hint: {
    ...StyleSheet.absoluteFillObject,
    zIndex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    borderRadius: ui.radius.card,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderColor: theme.colors.textLink,
    backgroundColor: theme.colors.chat.composerBackground,
  },
  words: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
}));
