/** What an attachment's chip and upload take from its file: type, icon and short texts. */
import { formatNumber } from '@/text/formatNumber';

const IMAGE_NAME = /\.(?:jpe?g|png|gif|webp|bmp|svg)$/i;

const MIME_BY_EXTENSION = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['bmp', 'image/bmp'],
  ['svg', 'image/svg+xml'],
  ['pdf', 'application/pdf'],
  ['txt', 'text/plain'],
  ['md', 'text/markdown'],
  ['json', 'application/json'],
  ['csv', 'text/csv'],
  ['zip', 'application/zip'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
  ['pptx', 'application/vnd.openxmlformats-officedocument.presentationml.presentation'],
]);

const ICONS = [
  { icon: 'document-text-outline', extensions: ['pdf'] },
  { icon: 'archive-outline', extensions: ['zip', 'tar', 'gz', 'rar', '7z'] },
  { icon: 'videocam-outline', extensions: ['mp4', 'mov', 'avi', 'mkv', 'webm'] },
  { icon: 'musical-notes-outline', extensions: ['mp3', 'wav', 'flac', 'm4a', 'aac'] },
  { icon: 'grid-outline', extensions: ['csv', 'xlsx', 'xls'] },
  {
    icon: 'code-slash-outline',
    extensions: ['ts', 'tsx', 'js', 'jsx', 'rs', 'py', 'go', 'java', 'c', 'cpp', 'h', 'sh'],
  },
] as const satisfies { icon: string; extensions: string[] }[];

type AttachmentIcon = (typeof ICONS)[number]['icon'] | 'image-outline' | 'document-outline';

const MAX_KEPT_EXTENSION_CHARS = 8;
const MIN_KEPT_STEM_CHARS = 4;

/** Paths come from machines of every kind, so that both separators count. */
export function basename(path: string): string {
  const trimmed = path.replace(/(?<![\\/])[\\/]+$/, '');
  return trimmed.slice(Math.max(trimmed.lastIndexOf('/'), trimmed.lastIndexOf('\\')) + 1);
}

/** Machines put one before the name of an uploaded file, to keep equal names apart. */
export const UPLOAD_TAG = /^[0-9a-f]{8}-(?=.)/;

/** A date, the number of a bill and a UUID belong to the name. A tag that happens to look like a number shows as well. */
const OWN_BEGINNING = /^(?:\d{8}|[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4})-/;

/** The name by which people know a file of a machine. */
export function shownFileName(path: string): string {
  const name = basename(path);
  return OWN_BEGINNING.test(name) ? name : name.replace(UPLOAD_TAG, '');
}

export function extensionOf(name: string): string {
  const dot = name.lastIndexOf('.');
  return dot > 0 ? name.slice(dot + 1).toLowerCase() : '';
}

export function mimeForName(name: string): string {
  return MIME_BY_EXTENSION.get(extensionOf(name)) ?? 'application/octet-stream';
}

export function isImageName(name: string): boolean {
  return IMAGE_NAME.test(name);
}

export function attachmentIconName(attachment: { kind: 'image' | 'file'; name: string }): AttachmentIcon {
  if (attachment.kind === 'image') return 'image-outline';
  const extension = extensionOf(attachment.name);
  const match = ICONS.find(({ extensions }) => extensions.some((known) => known === extension));
  return match?.icon ?? 'document-outline';
}

/** Shortens a name in its middle, which says least about the file; a short extension stays whole. */
export function elideFileName(name: string, max = 22): string {
  const dot = name.lastIndexOf('.');
  const hasExtension = dot > 0 && name.length - dot <= MAX_KEPT_EXTENSION_CHARS;
  const extension = hasExtension ? name.slice(dot) : '';
  // By whole characters: half of an emoji would show as a broken sign.
  const stem = [...name.slice(0, name.length - extension.length)];
  const kept = Math.max(MIN_KEPT_STEM_CHARS, max - extension.length - 1);
  if (stem.length + extension.length <= max || stem.length <= kept) return name;
  const head = stem.slice(0, Math.ceil(kept / 2));
  const tail = stem.slice(stem.length - Math.floor(kept / 2));
  return `${head.join('')}…${tail.join('')}${extension}`;
}

/** The bytes that a Base64 text stands for. */
export function base64Size(data: string): number {
  const padding = data.endsWith('==') ? 2 : data.endsWith('=') ? 1 : 0;
  return Math.floor(((data.length - padding) * 3) / 4);
}

/** Null for sizes that aren't worth a word: unknown, or below a kibibyte. */
export function formatAttachmentSize(bytes: number | undefined): string | null {
  if (bytes === undefined || bytes < 1024) return null;
  let value = bytes / 1024;
  let unit = 'KB';
  for (const larger of ['MB', 'GB']) {
    if (value < 1024) break;
    value /= 1024;
    unit = larger;
  }
  return `${value >= 10 ? Math.round(value) : formatNumber(value, 1)}${unit}`;
}
