/** What this device can do with a file that lies on it. Only those that run an agent host have such files. */
import { z } from 'zod';
import { mimeForLocalPath } from '@/utils/mimeForLocalPath';
import { isMacOS, isWindowsOS } from '@/utils/tauri';
import { hasEmbeddedAndroidDaemon } from './androidHost';
import {
  openAndroidLocalFile,
  saveAndroidLocalFileToDownloads,
  shareAndroidLocalFile,
} from './androidPhoneUse';
import { desktopHostUrl, insideDesktopHost } from './desktopHost';
import { hostCommand } from './desktopHostCommands';
import { findDeviceFile } from './deviceFile';
import { loadOpenWithApplicationsForTarget, openFileWithApplication, revealInFileManager } from './openWith';
import { openWithOs } from './openWithOs';

/** Where the app can read a local file to show it. */
export type LocalPreview = { url: string; size: number; mime: string };

const OpenedFileSchema = z.object({
  token: z.string().min(1),
  scheme: z.string().min(1).catch('norvo-file'),
  size: z.number().catch(0),
  mime: z.string().catch(''),
});

/**
 * The extensions of files that a desktop system runs or installs when it opens them. A document for which an application
 * exists doesn't belong here.
 */
const PROGRAM_EXTENSIONS: ReadonlySet<string> = new Set(
  [
    // Windows
    'exe com scr pif cpl bat cmd ps1 vbs vbe jse wsf wsh hta msi msp msix msixbundle appx appxbundle appinstaller ppkg',
    'application appref-ms msc reg inf scf lnk url chm settingcontent-ms diagcab xll',
    // macOS
    'app command tool terminal pkg mpkg prefpane saver mobileconfig fileloc inetloc',
    // Linux
    'desktop appimage run deb rpm snap flatpakref',
    // Wherever their interpreter is installed
    'sh bash zsh py pyw pyc pyz pyzw ahk jar jnlp',
  ].flatMap((extensions) => extensions.split(' ')),
);

/** Whether the system would run the file instead of showing it. */
export function isProgramFile(path: string): boolean {
  // Not `fileExtension`, which reads addresses: this is the whole name, of which Windows ignores dots and spaces at the end.
  const extension = /\.([^.\\/]+?)[. \\/]*$/.exec(path)?.[1]?.toLowerCase() ?? '';
  // macOS runs a file without an extension in a terminal if it is executable, which its name doesn't tell.
  if (!extension) return isMacOS();
  return PROGRAM_EXTENSIONS.has(extension) || (extension === 'js' && isWindowsOS());
}

const desktopLocalFileActions = {
  kind: 'desktop',
  /** Never runs a program: the file manager shows it instead. */
  openDefault: (path: string) => {
    if (isProgramFile(path)) return revealInFileManager(path);
    return openWithOs(path.startsWith('/') ? fileUrl(path) : path);
  },
  listApplications: loadOpenWithApplicationsForTarget,
  openWithApplication: openFileWithApplication,
  reveal: revealInFileManager,
  localPreviewUrl: (path: string) => previewOrNull(() => openInHost(path)),
} as const;

const androidLocalFileActions = {
  kind: 'android',
  /** The system lets the user choose the app. */
  openDefault: (path: string) => openAndroidLocalFile(path, mediaTypeOf(path)),
  share: (path: string) => shareAndroidLocalFile(path, mediaTypeOf(path)),
  /** Resolves to the name under which the file was saved. */
  saveToDownloads: async (path: string) =>
    String(await saveAndroidLocalFileToDownloads(path, mediaTypeOf(path))),
  localPreviewUrl: (path: string) => previewOrNull(async () => findDeviceImage(path)),
} as const;

export const NO_LOCAL_FILE_ACTIONS = {
  kind: 'none',
  localPreviewUrl: async (_path: string): Promise<LocalPreview | null> => null,
} as const;

export type LocalFileActions =
  typeof desktopLocalFileActions | typeof androidLocalFileActions | typeof NO_LOCAL_FILE_ACTIONS;

export function localFileActions(): LocalFileActions {
  if (insideDesktopHost()) return desktopLocalFileActions;
  return hasEmbeddedAndroidDaemon() ? androidLocalFileActions : NO_LOCAL_FILE_ACTIONS;
}

/** Opens the file. On a phone the user chooses the app. */
export async function openWithDefaultApplication(path: string): Promise<void> {
  const actions = localFileActions();
  if (actions.kind === 'none') throw new Error('No local file actions on this device');
  await actions.openDefault(path);
}

async function openInHost(path: string): Promise<LocalPreview | null> {
  const opened = OpenedFileSchema.safeParse(await hostCommand('local_file_url_open', { path })).data;
  if (!opened) return null;
  const { token, scheme, size, mime } = opened;
  return { url: desktopHostUrl(token, scheme), size, mime };
}

function findDeviceImage(path: string): LocalPreview | null {
  const mime = mimeForLocalPath(path);
  const file = path.startsWith('/') && mime.startsWith('image/') ? findDeviceFile(path) : null;
  return file && { url: file.uri, size: file.size, mime };
}

/** Without a local address the preview reads the file as it would from any other machine. */
async function previewOrNull(find: () => Promise<LocalPreview | null>): Promise<LocalPreview | null> {
  try {
    return await find();
  } catch {
    return null;
  }
}

/** Escapes the characters of a name that would make the address mean another file. */
function fileUrl(path: string): string {
  return `file://${path.replace(/[%?#]/g, encodeURIComponent)}`;
}

function mediaTypeOf(path: string): string {
  return mimeForLocalPath(path) || '*/*';
}
