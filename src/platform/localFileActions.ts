/** What this device can do with a file that lies on it. Only those that run an agent host have such files. */
import { mimeForLocalPath } from '@/utils/mimeForLocalPath';
import { hasEmbeddedAndroidDaemon } from './androidHost';
import {
  openAndroidLocalFile,
  saveAndroidLocalFileToDownloads,
  shareAndroidLocalFile,
} from './androidPhoneUse';
import { insideDesktopHost } from './desktopHost';
import { loadOpenWithApplicationsForTarget, openFileWithApplication, revealInFileManager } from './openWith';
import { openWithOs } from './openWithOs';

const desktopLocalFileActions = {
  kind: 'desktop',
  openDefault: (path: string) => openWithOs(path.startsWith('/') ? fileUrl(path) : path),
  listApplications: loadOpenWithApplicationsForTarget,
  openWithApplication: openFileWithApplication,
  reveal: revealInFileManager,
} as const;

const androidLocalFileActions = {
  kind: 'android',
  /** The system asks with which app. */
  openDefault: (path: string) => openAndroidLocalFile(path, mediaTypeOf(path)),
  share: (path: string) => shareAndroidLocalFile(path, mediaTypeOf(path)),
  /** Gives the name under which it was saved. */
  saveToDownloads: async (path: string) =>
    String(await saveAndroidLocalFileToDownloads(path, mediaTypeOf(path))),
} as const;

export const NO_LOCAL_FILE_ACTIONS = { kind: 'none' } as const;

export type LocalFileActions =
  typeof desktopLocalFileActions | typeof androidLocalFileActions | typeof NO_LOCAL_FILE_ACTIONS;

export function localFileActions(): LocalFileActions {
  if (insideDesktopHost()) return desktopLocalFileActions;
  return hasEmbeddedAndroidDaemon() ? androidLocalFileActions : NO_LOCAL_FILE_ACTIONS;
}

/** Left as they are, these three characters of a name would make the address mean another file. */
function fileUrl(path: string): string {
  return `file://${path.replace(/[%?#]/g, encodeURIComponent)}`;
}

function mediaTypeOf(path: string): string {
  return mimeForLocalPath(path) || '*/*';
}
