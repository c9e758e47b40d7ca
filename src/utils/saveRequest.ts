/** The parameters for saving or sharing a file, and the rules for its name and type. */
import { errorText } from './errorText';
import { revealHidden } from './revealHidden';

type FileToSave = {
  fileName: string;
  /** By default the type that belongs to the name's extension. */
  mimeType?: string;
  /** The title of the share sheet on phones; by default the file's name. */
  dialogTitle?: string;
};

export type UriToSave = FileToSave & {
  uri: string;
  /** False once the caller has no use for the file any more. */
  isActive?: () => boolean;
};

export type Base64ToSave = FileToSave & { base64: string };

export type SaveResult = { ok: true } | { ok: false; message: string };

const NAME_MAX_CHARS = 180;
/** The last is what `revealHidden` puts in the place of marks that could show a program as a picture. */
const FORBIDDEN_CHARACTERS = /[/\\?%*:|"<>\p{Cc}\ufffd]/gu;

const KINDS = [
  { extensions: ['png'], mimeType: 'image/png', uti: 'public.png' },
  { extensions: ['jpg', 'jpeg'], mimeType: 'image/jpeg', uti: 'public.jpeg' },
  { extensions: ['gif'], mimeType: 'image/gif', uti: 'com.compuserve.gif' },
  { extensions: ['webp'], mimeType: 'image/webp', uti: 'org.webmproject.webp' },
  { extensions: ['bmp'], mimeType: 'image/bmp', uti: 'com.microsoft.bmp' },
  { extensions: ['svg'], mimeType: 'image/svg+xml', uti: 'public.svg-image' },
  { extensions: ['pdf'], mimeType: 'application/pdf', uti: 'com.adobe.pdf' },
  { extensions: ['mp4'], mimeType: 'video/mp4', uti: 'public.mpeg-4' },
  { extensions: ['mov'], mimeType: 'video/quicktime', uti: 'com.apple.quicktime-movie' },
  { extensions: ['mp3'], mimeType: 'audio/mpeg', uti: 'public.mp3' },
  { extensions: ['wav'], mimeType: 'audio/wav', uti: 'com.microsoft.waveform-audio' },
  { extensions: ['html', 'htm'], mimeType: 'text/html', uti: 'public.html' },
  { extensions: ['txt'], mimeType: 'text/plain', uti: 'public.plain-text' },
  { extensions: ['json'], mimeType: 'application/json', uti: 'public.json' },
  { extensions: ['zip'], mimeType: 'application/zip', uti: 'public.zip-archive' },
];

/** The last part of a path, without what a file system refuses or hides. */
export function sanitizeFileName(name: string, fallback = 'download'): string {
  const ownName = name.split(/[/\\]/).at(-1) ?? '';
  const clean = revealHidden(ownName)
    .replace(FORBIDDEN_CHARACTERS, '_')
    .replace(/^[\s.]+/, '')
    .trim();
  // Half of an emoji at the end would make a name that no address can hold.
  return clean.slice(0, NAME_MAX_CHARS).replace(/[\ud800-\udbff]$/, '') || fallback;
}

export function mimeTypeForFileName(name: string): string | undefined {
  const extension = name.split('.').at(-1)?.toLowerCase() ?? '';
  return KINDS.find(({ extensions }) => extensions.includes(extension))?.mimeType;
}

/** Apple's name for a kind of file. */
export function utiForMimeType(type: string): string {
  return KINDS.find(({ mimeType }) => mimeType === type)?.uti ?? 'public.data';
}

/** The name of an image, made up if it has none. */
export function fileNameForUri(uri: string, fileName?: string): string {
  if (fileName) return fileName;
  const [, dataExtension] = /^data:[^/,;]*\/([^,;]+)/.exec(uri) ?? [];
  const lastPart = uri.startsWith('data:') ? '' : (uri.split(/[?#]/)[0]?.split('/').at(-1) ?? '');
  if (lastPart.includes('.')) return lastPart;
  return `image-${Date.now()}.${dataExtension?.replace(/\+xml$/, '') ?? 'png'}`;
}

export async function saveResultOf(save: () => Promise<void>): Promise<SaveResult> {
  try {
    await save();
    return { ok: true };
  } catch (error) {
    return { ok: false, message: errorText(error) };
  }
}
