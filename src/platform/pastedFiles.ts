/** Calls back with the files that are pasted into a text input. Only browsers report them. */
import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { TextInput } from 'react-native';
import {
  filesFromPaste,
  isSyntheticClipboardImageName,
  readWindowsClipboardImages,
  shouldReadWindowsClipboardImage,
} from '@/utils/pasteImages';

export function usePastedFiles(
  input: RefObject<TextInput | null>,
  onPasteFiles: ((files: readonly File[]) => void) | undefined,
): void {
  const paste = useEffectEvent((event: ClipboardEvent) => {
    const { clipboardData } = event;
    if (!clipboardData || !onPasteFiles) return;
    // The event forgets its files once it is over.
    const files = filesFromPaste(clipboardData);
    const hasOwnFiles = !files.every(({ name }) => isSyntheticClipboardImageName(name));
    if (!hasOwnFiles && isTextWithPicture(clipboardData.types)) return;
    const isInClipboard = !hasOwnFiles && shouldReadWindowsClipboardImage(clipboardData);
    if (files.length === 0 && !isInClipboard) return;
    event.preventDefault();
    if (!isInClipboard) return onPasteFiles(files);
    void readWindowsClipboardImages().then((images) => {
      const pasted = images.length > 0 ? images : files;
      if (pasted.length > 0) onPasteFiles(pasted);
    });
  });

  const isEnabled = !!onPasteFiles;
  useEffect(() => {
    const field: unknown = input.current;
    if (!isEnabled || !(field instanceof HTMLElement)) return;
    const listener = (event: ClipboardEvent) => paste(event);
    field.addEventListener('paste', listener);
    return () => field.removeEventListener('paste', listener);
  }, [input, isEnabled]);
}

/** Office programs add a picture to the cells or words that were copied, which are what the user wants. */
function isTextWithPicture(types: readonly string[]): boolean {
  return types.includes('text/plain') && types.includes('text/html');
}
