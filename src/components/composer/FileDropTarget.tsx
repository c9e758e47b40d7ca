/**
 * Adds files that are dropped anywhere in the window to the composer of the page in front. Browsers provide the files,
 * the desktop host reports their paths, and phones have no drops.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Platform } from 'react-native';
import { useScreenInFront } from '@/hooks/useScreenActive';
import { listenDesktopHost } from '@/platform/desktopHost';
import { type DropDedupState, isDuplicateDropPaths } from './dropDedup';

type FileDropTargetProps = {
  onDropFiles: (files: readonly File[]) => void;
  onDropPaths: (paths: readonly string[]) => void;
  /** Called when files are dragged into the window, and when they leave it. */
  onFilesOver: ((over: boolean) => void) | undefined;
};

export function FileDropTarget(props: FileDropTargetProps) {
  const isInFront = useScreenInFront();
  return Platform.OS === 'web' && isInFront ? <WindowDropTarget {...props} /> : null;
}

function WindowDropTarget({ onDropFiles, onDropPaths, onFilesOver }: FileDropTargetProps) {
  const lastDrop = useRef<DropDedupState>({ signature: '', at: -1 });
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    if (!isOver) return;
    onFilesOver?.(true);
    return () => onFilesOver?.(false);
  }, [isOver, onFilesOver]);

  const drag = useEffectEvent((event: DragEvent) => {
    if (!event.dataTransfer?.types.includes('Files')) return;
    // Otherwise, the browser would leave the app and open the file.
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

  return null;
}
