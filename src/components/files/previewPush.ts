/** Opens a file's preview by its address (see `previewRoutes`). */
import { router } from 'expo-router';
import { createContext, use } from 'react';

/** What lies over the screens, such as a sheet, gets out of the way first. */
export const FilePreviewHostContext = createContext<{ open: (href: string) => void } | null>(null);

export function usePreviewPush(): (href: string) => void {
  return use(FilePreviewHostContext)?.open ?? pushPreview;
}

export function pushPreview(href: string): void {
  router.push(href);
}
