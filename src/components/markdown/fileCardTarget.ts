/** Finds out whether a paragraph is really a file, which then shows as a card. */
import { buildSetting } from '@/config/buildSettings';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { getOptionalPelluServerUrl } from '@/sync/server/serverConfig';
import { fileExtension } from '@/utils/filePreview';
import type { MarkdownSpan } from './markdownModel';

export type FileCardTarget =
  { kind: 'attachment'; fileId?: string; url?: string; filename: string } | { kind: 'local'; path: string };

const ATTACHMENT_LINK = 'norvo-file://';
const QUOTED = /^([`"'])(.*)\1$/s;
/** Such as ":12:5" or "#L12C5". */
const LINE_REFERENCE = /:\d+(?::\d+)?$/;
const LINE_ANCHOR = /#L\d+(?:C\d+)?$/i;
/** A path that starts at the root, the home folder, a drive or a network share. */
const ROOTED_PATH = /^(?:\/|~[\\/]|[A-Za-z]:[\\/]|\\\\[^\\])/;

const FILE_HOSTS = [
  parseUrl(getOptionalPelluServerUrl() ?? '')?.hostname.toLowerCase(),
  buildSetting('NORVO_FILE_STORAGE_DOMAIN').toLowerCase(),
].flatMap((host) => host || []);

const FILE_EXTENSIONS: ReadonlySet<string> = new Set(
  [
    'pdf txt md json xml csv doc docx xls xlsx ppt pptx zip rar 7z tar gz',
    'jpg jpeg png gif webp svg mp4 mov avi mkv webm mp3 wav flac m4a aac',
  ].flatMap((extensions) => extensions.split(' ')),
);

export function textBlockFileCard(
  spans: readonly MarkdownSpan[],
  allowsLocalPaths: boolean,
): FileCardTarget | null {
  const attachment = spans.find(({ url }) => url?.startsWith(ATTACHMENT_LINK));
  if (attachment?.url) {
    const fileId = attachment.url.slice(ATTACHMENT_LINK.length);
    return { kind: 'attachment', fileId, filename: attachment.text };
  }
  const [first] = spans;
  const link = spans.length === 1 ? first?.url : null;
  if (first && link && isDownloadLink(link)) return { kind: 'attachment', url: link, filename: first.text };
  if (!allowsLocalPaths) return null;
  const path = link ? normalizeLocalFilePathCandidate(link) : detectLocalFilePath(spans);
  return path === null ? null : { kind: 'local', path };
}

/** Returns the path if the text is one, without quotation marks and line number. */
export function normalizeLocalFilePathCandidate(text: string): string | null {
  const written = text.trim();
  const path = (QUOTED.exec(written)?.[2] ?? written)
    .trim()
    .replace(/^file:\/\//, '')
    .replace(LINE_REFERENCE, '')
    .replace(LINE_ANCHOR, '');
  return path.length > 1 && !path.includes('://') && ROOTED_PATH.test(path) ? path : null;
}

export function isDownloadLink(link: string): boolean {
  const url = parseUrl(link);
  if (!url) return false;
  const host = url.hostname.toLowerCase();
  if (FILE_HOSTS.some((known) => host.includes(known))) return true;
  return url.pathname.includes('.') && FILE_EXTENSIONS.has(fileExtension(url.pathname));
}

export function attachmentCardName({ url, filename }: { url?: string; filename?: string }): string {
  return filename || url?.split(/[?#]/)[0]?.split('/').at(-1) || 'file';
}

/** Finds a path only if it is the whole paragraph: a sentence that names one stays a sentence. */
function detectLocalFilePath(spans: readonly MarkdownSpan[]): string | null {
  if (spans.some(({ url }) => url !== null)) return null;
  return normalizeLocalFilePathCandidate(spans.map(({ text }) => text).join(''));
}
