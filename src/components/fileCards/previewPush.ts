/** Opens a file's preview by its URL (see `previewRoutes`). */
import { router } from 'expo-router';
import { createContext, use } from 'react';

/** Provided by what lies over the screens, such as a sheet, which closes before the preview opens. */
export const FilePreviewHostContext = createContext<{ open: (href: string) => void } | null>(null);

export function usePreviewPush(): (href: string) => void {
  return use(FilePreviewHostContext)?.open ?? pushPreview;
}

export function pushPreview(href: string): void {
  router.push(href);
}
